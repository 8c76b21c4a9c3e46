/*
 * Checks requirements that depend on the clock and wakes their watchers when one comes due.
 * Evaluate answers for the present moment, while Watch puts timers and subscriptions into the
 * RequirementWatch that call `recheck` later. Both kinds of requirement describe their wait as a
 * function of the time remaining, which SetAlarm reads again whenever a timer fires.
 */
#include "model/requirements/time_predicates.h"

#include <algorithm>
#include <ctime>

#include "config/operations/battle_results.h"
#include "foundation/text/lang.h"
#include "model/context/model_context.h"
#include "model/profile/user_profile.h"
#include "model/rewards/user_records.h"
#include "records/config/requirement.h"

namespace vorn {
namespace {

using Seconds = std::chrono::duration<double>;

// Calls `ring` once nothing remains. The frames' clock isn't the server's, so it looks again then.
DelayedCalls::Ticket SetAlarm(DelayedCalls& delayed, const std::function<Seconds()>& remaining,
                              const std::function<void()>& ring) {
  // `remaining` is a function and not a number, so a battle fought in the meantime simply puts the
  // alarm off.
  return delayed.After(remaining().count(),
                       [&delayed, remaining, ring, next = DelayedCalls::Ticket()]() mutable {
                         if (remaining() > Seconds(0)) {
                           // The closure of the first call holds the ticket of the next one.
                           next = SetAlarm(delayed, remaining, ring);
                         } else {
                           ring();
                         }
                       });
}

class DateTimePredicate : public Predicate<config::DateTimeRequirement> {
 public:
  using Predicate::Predicate;

  bool Evaluate(const RequirementContext& context) const override {
    const auto now = static_cast<uint64_t>(DateTimeToUnixMs(context.profile.Context().Now()));
    // Both ends are inclusive. An end that isn't after the start means no end: start 1000 with end
    // 0 holds from 1000 on.
    return now >= Record().startTime && (!HasEnd() || now <= Record().endTime);
  }

  std::string GetShortMessage(const RequirementContext&) const override {
    return Lang::Tran(
        HasEnd() ? "date-requirement-range" : "date-requirement-start",
        {{"start", ToLocalText(Record().startTime)}, {"end", ToLocalText(Record().endTime)}});
  }

  // Of the start only: whoever came in time may finish.
  void Watch(PlayerProfile& profile, const std::function<void()>& recheck,
             RequirementWatch& watch) const override {
    ModelContext& context = profile.Context();
    const DateTime start = UnixMsToDateTime(static_cast<int64_t>(Record().startTime));
    const auto remaining = [&context, start]() -> Seconds { return start - context.Now(); };
    if (remaining() > Seconds(0)) {
      watch.timers.push_back(SetAlarm(context.delayed, remaining, recheck));
    }
  }

 private:
  bool HasEnd() const { return Record().endTime > Record().startTime; }

  // In the time zone of the device.
  static std::string ToLocalText(uint64_t unixMs) {
    // Milliseconds are dropped, as the text goes down to minutes only.
    const auto seconds = static_cast<std::time_t>(unixMs / 1000);
    std::tm local{};
    localtime_r(&seconds, &local);
    char text[64];
    return std::string(text, std::strftime(text, sizeof text, "%Y-%m-%d %H:%M", &local));
  }
};

// Until the last battle of the player at this device is so long ago.
Seconds GetRemainingPeace(const ModelContext& context, float wantedSeconds) {
  // Starts from the pretended battle, so the later of that and the newest real one counts.
  DateTime last = context.fakeBattleTime;
  if (context.user) {
    const std::vector<model::BattleResultTO>& attacks = context.user->Records().recentAttacks;
    const auto newest =
        std::max_element(attacks.begin(), attacks.end(),
                         [](const auto& a, const auto& b) { return a.timestamp < b.timestamp; });
    if (newest != attacks.end()) {
      // Counts from the end of the attack, its timestamp plus the time it took. If 300 seconds are
      // wanted and it ended 120 seconds ago, 180 remain; after 400 seconds the result is -100 and
      // the requirement holds.
      last = std::max(last, UnixMsToDateTime(newest->timestamp) + GetTimeTaken(*newest, false));
    }
  }
  return Seconds(wantedSeconds) - Seconds(context.Now() - last);
}

class BattleInactivePredicate : public Predicate<config::BattleInactiveRequirement> {
 public:
  using Predicate::Predicate;

  bool Evaluate(const RequirementContext& context) const override {
    return GetRemainingPeace(context.profile.Context(), Record().timeSeconds) <= Seconds(0);
  }

  void Watch(PlayerProfile& profile, const std::function<void()>& recheck,
             RequirementWatch& watch) const override {
    ModelContext& context = profile.Context();
    const auto remaining = [&context, wanted = Record().timeSeconds] {
      return GetRemainingPeace(context, wanted);
    };
    if (remaining() > Seconds(0)) {
      watch.timers.push_back(SetAlarm(context.delayed, remaining, recheck));
    }
    // A pretended battle starts the wait anew, even if it was over. The handler sets a new alarm
    // in place of its last one, and rechecks at once because the requirement may just have ceased
    // to hold.
    watch.subscriptions.push_back(context.events.fakeBattleTimeSet.Subscribe(
        [&context, remaining, recheck, alarm = DelayedCalls::Ticket()]() mutable {
          alarm = SetAlarm(context.delayed, remaining, recheck);
          recheck();
        }));
  }
};

}  // namespace

void RegisterTimePredicates(const PredicateCache::AddMaker& add) {
  AddPredicate<DateTimePredicate>(add);
  AddPredicate<BattleInactivePredicate>(add);
}

void SetFakeBattleTime(ModelContext& context) {
  // The time must be set before the event is raised, since the subscribers work out the remaining
  // wait from it at once.
  context.fakeBattleTime = context.Now();
  context.events.fakeBattleTimeSet.Raise();
}

}  // namespace vorn

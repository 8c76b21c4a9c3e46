/*
 * Picks the points event that matters now from the live config and answers what the player can
 * see, do and win in it. Most questions start at GetCurrentPointsEvent, which prefers an event
 * running by the clock and falls back to a visible one; the stricter getters then filter that
 * choice for the user. Nothing is cached here: the answers follow the context's live config, clock
 * and user at the time of the call. The pointers, spans and views returned lead into config
 * records and don't own them.
 */
#include "model/events/points_event_config.h"

#include <algorithm>

#include "config/access/player_port.h"
#include "config/game_data.h"
#include "config/operations/live_records.h"
#include "foundation/collections/lists.h"
#include "foundation/math/rounding.h"
#include "model/context/model_context.h"
#include "model/events/user_event_points.h"
#include "model/profile/user_profile.h"
#include "model/requirements/requirements.h"

namespace vorn {

using liveconfig::AllianceRaidBase;
using liveconfig::LiveStatus;
using liveconfig::PointsEvent;
using liveconfig::PointsEventType;
using liveconfig::TotaliserReward;

// ---- The choice of an event ----

const PointsEvent* PointsEventConfig::GetRunningPointsEventAt(DateTime time) const {
  return Find(context_.Live().pointsEvents, [time](const PointsEvent& event) {
    // Both tests are needed: an event inside its time window still doesn't count unless its status
    // is Live.
    return event.liveStatus == LiveStatus::Live &&
           IsWithin(time, event.eventStartTime, event.eventEndTime);
  });
}

const PointsEvent* PointsEventConfig::GetFirstVisibleEvent() const {
  return Find(context_.Live().pointsEvents, [this](const PointsEvent& event) {
    return event.liveStatus == LiveStatus::Live && IsVisible(&event);
  });
}

const PointsEvent* PointsEventConfig::GetCurrentPointsEvent() const {
  const PointsEvent* running = GetRunningPointsEventAt(context_.Now());
  return running ? running : GetFirstVisibleEvent();
}

// Null also when the chosen event is merely announced, or when it still runs but the user has
// nothing left to win in it. No other event is tried then.
const PointsEvent* PointsEventConfig::GetCurrentRunningPointsEvent() const {
  const PointsEvent* event = GetCurrentPointsEvent();
  return IsRunningForUser(event) ? event : nullptr;
}

// The visible window is separate from the running one, so an event chosen because it runs must
// still pass this test.
const PointsEvent* PointsEventConfig::GetCurrentVisiblePointsEvent() const {
  const PointsEvent* event = GetCurrentPointsEvent();
  return IsVisible(event) ? event : nullptr;
}

std::string_view PointsEventConfig::GetCurrentPointsEventId() const {
  const PointsEvent* event = GetCurrentPointsEvent();
  return event ? event->id : std::string_view();
}

std::string_view PointsEventConfig::GetCurrentPointsName() const {
  const PointsEvent* event = GetCurrentPointsEvent();
  if (!event || !event->pointsVisual) return kDefaultPointsName;
  return event->pointsVisual->name;
}

// ---- One event ----

bool PointsEventConfig::IsVisible(const PointsEvent* event) const {
  return event && IsWithin(context_.Now(), event->visibleStartTime, event->visibleEndTime);
}

bool PointsEventConfig::IsRunning(const PointsEvent* event) const {
  return event && IsWithin(context_.Now(), event->eventStartTime, event->eventEndTime);
}

bool PointsEventConfig::IsEventOver(const PointsEvent* event) const {
  // The end moment itself already counts as over. A null event is neither running nor over.
  return event && ToLiveTime(context_.Now()) >= event->eventEndTime;
}

bool PointsEventConfig::IsRunningForUser(const PointsEvent* event) const {
  return IsRunning(event) && !HasNothingLeftToWin(*event);
}

bool PointsEventConfig::IsEventFinishedForUser(const PointsEvent* event) const {
  return event && (IsEventOver(event) || HasNothingLeftToWin(*event));
}

// A leaderboard with rewards keeps the event open for the user even after he has maxed the
// totaliser, because his rank can still win him something.
bool PointsEventConfig::HasNothingLeftToWin(const PointsEvent& event) const {
  return !HasLeaderboard(&event) && IsPrestigeableEvent(&event) && HasPlayerMaxedTotaliser(&event);
}

bool PointsEventConfig::HasPlayerMaxedTotaliser(const PointsEvent* event) const {
  // One that is only announced hasn't those of the last event.
  const int32_t points =
      event && context_.user ? context_.user->EventPoints().PointsIn(event->id) : 0;
  // The points are converted to display units before the comparison. Without a user they count as
  // 0.
  return IsTotaliserMaxedWithPoints(event, event ? GetEventPointsDisplay(points, *event) : 0);
}

bool PointsEventConfig::HasLeaderboard(const PointsEvent* event) const {
  if (!event || !event->leaderboard) return false;
  for (const liveconfig::PointsEventLeaderboardTier& tier : event->leaderboard->tiers) {
    for (const std::string& id : tier.rewards) {
      // A reward counts once its id is found in the game data. A leaderboard whose ids are all
      // unknown there is treated as none.
      if (context_.Data().GetEventRewardById(id)) return true;
    }
  }
  return false;
}

bool PointsEventConfig::ShouldShowLeaderboardsAfterEvent(const PointsEvent* event) const {
  // An alliance event shows its leaderboard afterwards even when no reward hangs on it.
  return event && (HasLeaderboard(event) || event->eventType == PointsEventType::Alliance);
}

bool PointsEventConfig::CanShowLeaderBoardWhenEventFinished(const PointsEvent* event) const {
  return IsEventFinishedForUser(event) && ShouldShowLeaderboardsAfterEvent(event);
}

bool PointsEventConfig::MeetsRequirements(const PointsEvent* event) const {
  if (!event) return false;
  const bool inAlliance = context_.user && context_.user->InAlliance();
  if (event->eventType == PointsEventType::Alliance && !inAlliance) return false;
  // An id that the game data doesn't know counts as not met, so the event stays closed to the
  // player. An empty list passes.
  return std::ranges::all_of(event->participationRequirements, [this](const std::string& id) {
    const config::RequirementTemplate* requirement = context_.Data().GetRequirementById(id);
    return requirement && Requirements::Eval(requirement, context_);
  });
}

// An event that is announced but hasn't begun gets no full dialog, and neither does a finished one
// without a leaderboard to show.
bool PointsEventConfig::ShouldShowFullDialog(const PointsEvent* event) const {
  return MeetsRequirements(event) &&
         (CanShowLeaderBoardWhenEventFinished(event) || IsRunningForUser(event));
}

// ---- The totaliser ----

std::span<const TotaliserReward> PointsEventConfig::GetTotaliserRewards() const {
  const PointsEvent* event = GetCurrentPointsEvent();
  if (!event) return {};
  return event->totaliserRewards;
}

const TotaliserReward* PointsEventConfig::GetHighestTotaliserReward() const {
  // Looks at the running event alone, while GetTotaliserRewards also accepts one that is merely
  // visible.
  return vorn::GetHighestTotaliserReward(GetRunningPointsEventAt(context_.Now()));
}

PointsEventConfig::StepsAround PointsEventConfig::FindPreviousAndCurrentRewards(
    int32_t points) const {
  const std::span<const TotaliserReward> steps = GetTotaliserRewards();
  if (steps.size() < 2) return {};
  // The steps are expected from the highest to the lowest, so i + 1 is the one below i. With steps
  // at 300, 200 and 100, 150 points lie between 100 and 200. Exactly 200 points match the upper
  // pair first, which gives 200 as previous and 300 as next.
  for (size_t i = 0; i + 1 < steps.size(); ++i) {
    if (steps[i + 1].eventPointsRequired <= points && points <= steps[i].eventPointsRequired) {
      return {.previous = &steps[i + 1], .next = &steps[i]};
    }
  }
  // Stands for the start, below the lowest step: with the same steps, 50 points get this as
  // previous and 100 as next. It is static because the caller receives its address.
  static const TotaliserReward kStart;
  return {.previous = &kStart, .next = &steps.back()};
}

// ---- Raids ----

bool PointsEventConfig::IsRaidBattle() const {
  const PointsEvent* event = GetCurrentPointsEvent();
  return event && IsRaid(*event);
}

bool PointsEventConfig::IsRaid(const PointsEvent& event) {
  // The config alone doesn't make a raid; there must also be a base to attack.
  return event.allianceRaidConfig && !event.allianceRaidBases.empty();
}

bool PointsEventConfig::DoRaidTokensRegen() const {
  const PointsEvent* event = GetCurrentPointsEvent();
  return event && event->allianceRaidConfig &&
         event->allianceRaidConfig->raidTokenRechargeTimeSeconds > 0;
}

int32_t PointsEventConfig::SecondsToRaidTokenRegen() const {
  const PointsEvent* event = GetCurrentRunningPointsEvent();
  // Outside a raid that runs for the user, the recharge time comes from the game's global
  // settings.
  return event && event->allianceRaidConfig && !event->allianceRaidBases.empty()
             ? event->allianceRaidConfig->raidTokenRechargeTimeSeconds
             : context_.Data().Globals().raidTokenRechargeTimeSeconds;
}

int32_t PointsEventConfig::GetAllianceRaidTokenCap() const {
  const PointsEvent* event = GetCurrentRunningPointsEvent();
  // The cap is 0 when no event runs for the user or the event has no raid config.
  if (!event || !event->allianceRaidConfig) return 0;
  return Saturate(event->allianceRaidConfig->maximumRaidTokens);
}

// Searches the events whatever their status or time, so a base of a past event is still found. If
// several events hold the id, the last in the list wins.
const AllianceRaidBase* PointsEventConfig::FindRaidBase(std::string_view id) const {
  const AllianceRaidBase* last = nullptr;
  for (const PointsEvent& event : context_.Live().pointsEvents) {
    const auto* base = Find(event.allianceRaidBases, [id](auto& each) { return each.id == id; });
    if (base) last = base;
  }
  return last;
}

int32_t PointsEventConfig::GetEventPointsDisplay(int32_t points) const {
  const PointsEvent* event = GetCurrentPointsEvent();
  return event ? GetEventPointsDisplay(points, *event) : points;
}

int32_t PointsEventConfig::GetEventPointsDisplay(int32_t points, const PointsEvent& event) const {
  const int32_t multiplier = context_.Data().Globals().raidBattlePointsMultiplier;
  // The test for less than 1 also keeps the division below from dividing by zero. In a raid with a
  // multiplier of 10, 57 points show as 5, 7 points as 1 and 0 points as 0.
  if (multiplier < 1 || !IsRaid(event)) return points;
  // Whoever has scored is never shown a 0.
  return points > 0 ? std::max(points / multiplier, 1) : points / multiplier;
}

}  // namespace vorn

/*
 * Tests facts about the player and the device against config records, with one class for each kind
 * of record. Where a class counts towards a goal, Evaluate and GetCurrentProgress draw on the same
 * value, so the answer and the displayed progress go together. Stats and the tutorial group need
 * the profile's UserProfile and have a fixed fallback without one. RegisterPlayerPredicates makes
 * the classes known to the cache, while MakeFactionPredicate builds a predicate directly from a
 * faction.
 */
#include "model/requirements/player_predicates.h"

#include <algorithm>

#include "config/entities/same_record.h"
#include "config/game_data.h"
#include "config/operations/config_values.h"
#include "config/operations/live_records.h"
#include "foundation/math/rounding.h"
#include "foundation/text/lang.h"
#include "foundation/text/letter_case.h"
#include "foundation/text/number_text.h"
#include "model/context/model_context.h"
#include "model/profile/player_faction.h"
#include "model/profile/player_info.h"
#include "model/profile/player_name.h"
#include "model/profile/player_perks.h"
#include "model/profile/player_stats.h"
#include "model/profile/user_profile.h"
#include "model/requirements/ranges.h"
#include "records/config/requirement.h"

namespace vorn {
namespace {

// ---- Level and league ----

class PlayerLevelPredicate : public Predicate<config::PlayerLevelRequirement> {
 public:
  using Predicate::Predicate;
  // With a minimum of 10, a player at level 9 shows a progress of 9 out of 10 and fails; level 10
  // is enough.
  bool Evaluate(const RequirementContext& context) const override {
    return GetCurrentProgress(context) >= Record().minPlayerLevel;
  }
  std::string GetShortMessage(const RequirementContext&) const override {
    return Lang::Tran("require-player-level",
                      {{"minPlayerLevel", std::to_string(Record().minPlayerLevel)}},
                      "You need to be player level [minPlayerLevel].");
  }
  int32_t GetGoalProgress() const override { return Record().minPlayerLevel; }
  int32_t GetCurrentProgress(const RequirementContext& context) const override {
    return context.profile.Info().Level();
  }
};

class PlayerLeaguePredicate : public Predicate<config::PlayerLeagueLevelRequirement> {
 public:
  using Predicate::Predicate;
  bool Evaluate(const RequirementContext& context) const override {
    return IsInRange(Record().levelRange, GetCurrentProgress(context));
  }
  std::string GetShortMessage(const RequirementContext&) const override {
    return Lang::Tran("require-complete-personal-tournament", "Complete a personal tournament");
  }
  int32_t GetGoalProgress() const override {
    // The goal is the lower end of the range alone, or 0 without a range; the upper end matters
    // only to Evaluate.
    return Record().levelRange ? Record().levelRange->min : 0;
  }
  int32_t GetCurrentProgress(const RequirementContext& context) const override {
    return context.profile.Info().leagueLevel;
  }
};

// ---- Who the player is ----

TimeSpan ToTimeSpan(const config::Duration& duration) {
  // Every unit is brought to milliseconds, and what is left after the point is dropped. An amount
  // of 2 hours becomes 7,200,000.
  const auto amount = static_cast<double>(duration.amount);
  switch (duration.type) {
    case config::DurationType::Milliseconds:
      return TimeSpan(TruncateToLong(amount));
    case config::DurationType::Seconds:
      return TimeSpan(TruncateToLong(amount * 1000));
    case config::DurationType::Minutes:
      return TimeSpan(TruncateToLong(amount * 60'000));
    case config::DurationType::Hours:
      return TimeSpan(TruncateToLong(amount * 3'600'000));
    // An unknown unit ends up as a span of zero, just like an amount of 0.
    case config::DurationType::Unknown:
      break;
  }
  return TimeSpan(0);
}

class ProfilePredicate : public Predicate<config::ProfileRequirement> {
 public:
  using Predicate::Predicate;

  bool Evaluate(const RequirementContext& context) const override {
    const PlayerProfile& profile = context.profile;
    // All four conditions have to hold, and the first that fails ends the check. The name is
    // matched by whether it is valid under the game's constants, not by whether there is one.
    return IsRegistrationInTime(profile.Context()) &&
           MatchesBooleanOrDontCare(IsNameValid(profile.Context().Data().Globals(), profile.Name()),
                                    Record().hasName) &&
           MatchesBooleanOrDontCare(profile.Info().Flag() != nullptr, Record().hasFlag) &&
           MatchesBooleanOrDontCare(profile.InAlliance(), Record().hasAlliance);
  }

  std::string GetShortMessage(const RequirementContext&) const override {
    // Only the alliance condition has a text. If the record leaves it open, the message is empty
    // even when the name, the flag or the registration is what fails, and a combinator then leaves
    // this part out of its own message.
    if (!IsAboutAlliance()) return {};
    return Lang::Tran("alliance-required", "You need to be in an alliance.");
  }
  std::string GetDescription(const RequirementContext&) const override {
    if (!IsAboutAlliance()) return {};
    return Lang::Tran("alliance-required-description", "Join an alliance");
  }

 private:
  bool IsAboutAlliance() const {
    return Record().hasAlliance != config::BooleanOrDontCare::DontCare;
  }

  // Only known of the player at this device.
  bool IsRegistrationInTime(const ModelContext& context) const {
    const config::TimeAgoRange* range = Record().registered.get();
    // A record without a range sets no condition. Without a user the age cannot be worked out, and
    // the condition counts as met.
    if (!range || !context.user) return true;
    const TimeSpan age = context.Now() - UnixMsToDateTime(context.user->registrationTime);
    // Either bound may be absent, and both include their own value. With newerThan at 48 hours and
    // olderThan at 24 hours, an age of 30 hours passes, while 20 hours is too new and 50 too old.
    return (!range->newerThan || age <= ToTimeSpan(*range->newerThan)) &&
           (!range->olderThan || age >= ToTimeSpan(*range->olderThan));
  }
};

class FactionPredicate : public Predicate<config::FactionRequirement> {
 public:
  using Predicate::Predicate;
  bool Evaluate(const RequirementContext& context) const override {
    return SameRecord(context.profile.Faction().Faction(), Record().faction());
  }
};

class IsVipPredicate : public Predicate<config::IsVipRequirement> {
 public:
  using Predicate::Predicate;
  bool Evaluate(const RequirementContext& context) const override {
    // Takes the user from the context, whichever profile is being looked at.
    // TutorialGroupPredicate differs here: it asks the profile itself for its user.
    const UserProfile* user = context.profile.Context().user;
    return user && user->profileExtra.vip;
  }
};

class TutorialGroupPredicate : public Predicate<config::TutorialGroupRequirement> {
 public:
  using Predicate::Predicate;
  bool Evaluate(const RequirementContext& context) const override {
    const UserProfile* user = context.profile.User();
    return user && user->Info().TutorialGroup() == Record().tutorialGroup;
  }
};

// ---- What the player has done ----

class SwitchPredicate : public Predicate<config::SwitchRequirement> {
 public:
  using Predicate::Predicate;
  bool Evaluate(const RequirementContext& context) const override {
    // Compares instead of just asking for the switch, so a record with the value false holds as
    // long as the player does not have it.
    return context.profile.Info().HasSwitch(Record().switchId_id) == Record().value;
  }
  std::string GetShortMessage(const RequirementContext&) const override {
    return Lang::Tran("require-switch", "Story progress required");
  }
  void Watch(PlayerProfile& profile, const std::function<void()>& recheck,
             RequirementWatch& watch) const override {
    // The event is not bound to the switch of this record, so a call to recheck says nothing about
    // the answer; it has to be evaluated anew.
    watch.subscriptions.push_back(profile.Info().switchesChanged.Subscribe(recheck));
  }
};

class StatPredicate : public Predicate<config::StatRequirement> {
 public:
  using Predicate::Predicate;
  bool Evaluate(const RequirementContext& context) const override {
    // Compared in 64 bits. Only the progress numbers pass through Saturate, because they have to
    // fit into 32 bits.
    return GetStat(context) >= int64_t{Record().value};
  }
  int32_t GetGoalProgress() const override { return Saturate(Record().value); }
  int32_t GetCurrentProgress(const RequirementContext& context) const override {
    return Saturate(GetStat(context));
  }

 private:
  int64_t GetStat(const RequirementContext& context) const {
    const UserProfile* user = context.profile.User();
    // A profile without a user counts as 0, so a required value of 0 or less holds even then.
    return user ? user->Stats().GetStat(Record().stat_id) : 0;
  }
};

class StatByTimePredicate : public Predicate<config::StatByTimeRequirement> {
 public:
  using Predicate::Predicate;
  bool Evaluate(const RequirementContext& context) const override {
    const int64_t sum = GetSum(context);
    // A min of 0 or less and a max below 1 each leave their side open. With min 3 and max 0, a sum
    // of 100 passes; with min 3 and max 5 it does not, but 3, 4 and 5 do.
    return (Record().min <= 0 || sum >= Record().min) && (Record().max < 1 || sum <= Record().max);
  }
  int32_t GetCurrentProgress(const RequirementContext& context) const override {
    return Saturate(GetSum(context));
  }

 private:
  int64_t GetSum(const RequirementContext& context) const {
    const UserProfile* user = context.profile.User();
    // As with a single stat, no user means a sum of 0. That still passes where min leaves its side
    // open.
    return user ? user->Stats().GetStatSum(Record().stat_id, Record().days) : 0;
  }
};

class PerkModifierPredicate : public Predicate<config::PerkModifierRequirement> {
 public:
  using Predicate::Predicate;
  bool Evaluate(const RequirementContext& context) const override {
    // The range is tested on the truncated value, the same one that is shown as progress. A
    // modifier of 2.9 counts as 2 and so misses a minimum of 2.5.
    return IsInRange(Record().valueRange, static_cast<float>(GetCurrentProgress(context)));
  }
  std::string GetShortMessage(const RequirementContext&) const override {
    // The text key is put together from the modifier's name, so a modifier newly used in a
    // requirement needs a text under its own key; no fallback is given here.
    return Lang::Tran("perk-" + ToLower(Name(Record().perkModifier)) + "-required",
                      {{"min", AddCommasToNumber(GetMin())}});
  }
  int32_t GetGoalProgress() const override { return TruncateToInt(GetMin()); }
  int32_t GetCurrentProgress(const RequirementContext& context) const override {
    return TruncateToInt(context.profile.Perks().GetModifierValue(Record().perkModifier));
  }

 private:
  float GetMin() const { return Record().valueRange ? Record().valueRange->min : 0; }
};

// ---- The device ----

class CountryPredicate : public Predicate<config::CountryRequirement> {
 public:
  using Predicate::Predicate;
  bool Evaluate(const RequirementContext& context) const override {
    return CountryValid(context.profile.Context().device.country, Record().countryStates);
  }
};

class DevicePlatformPredicate : public Predicate<config::DevicePlatformRequirement> {
 public:
  using Predicate::Predicate;
  bool Evaluate(const RequirementContext& context) const override {
    const config::DevicePlatform wanted = Record().Platform;
    // Only these two platforms can be asked for. Any other value in the record fails, even if the
    // device reports the very same one.
    return (wanted == config::DevicePlatform::IOS || wanted == config::DevicePlatform::Android) &&
           wanted == context.profile.Context().device.platform;
  }
};

}  // namespace

PredicatePtr MakeFactionPredicate(const config::FactionConfig& faction) {
  config::FactionRequirement record;
  record.faction_id = faction.id;
  // No config loading resolves the id of a record made in code, so the pointer is set by hand.
  // FactionPredicate compares through faction() and depends on it.
  record.faction_ = &faction;
  return MakePredicate<FactionPredicate>(std::move(record));
}

// A new class above has no effect on config records until it is added here. The cache would warn
// about its kind and give null, which counts as met.
void RegisterPlayerPredicates(const PredicateCache::AddMaker& add) {
  AddPredicate<PlayerLevelPredicate>(add);
  AddPredicate<PlayerLeaguePredicate>(add);
  AddPredicate<ProfilePredicate>(add);
  AddPredicate<FactionPredicate>(add);
  AddPredicate<IsVipPredicate>(add);
  AddPredicate<TutorialGroupPredicate>(add);
  AddPredicate<SwitchPredicate>(add);
  AddPredicate<StatPredicate>(add);
  AddPredicate<StatByTimePredicate>(add);
  AddPredicate<PerkModifierPredicate>(add);
  AddPredicate<CountryPredicate>(add);
  AddPredicate<DevicePlatformPredicate>(add);
}

}  // namespace vorn

/*
 * Answers whether the player owns the troops, combiners, power cores or boosts that a requirement
 * record asks for, and decides which troop stories are due and under which text key. The
 * predicates take their filters from the record and the facts from the profile, and a filter that
 * is left unset lets everything through. A story is due when its troop or combiner requirement is
 * met and the switch named by GetStorySeenSwitch isn't set. The faction of that troop or combiner,
 * compared with the player's own, picks both the switch and the text, so the two functions at the
 * end have to be changed together.
 */
#include "model/requirements/army_predicates.h"

#include <algorithm>

#include "config/entities/faction_ids.h"
#include "config/entities/same_record.h"
#include "config/entities/troops.h"
#include "config/game_data.h"
#include "config/operations/config_values.h"
#include "foundation/collections/lists.h"
#include "foundation/text/lang.h"
#include "model/army/combiners/player_combiners.h"
#include "model/army/power_cores/player_power_cores.h"
#include "model/army/troops/player_troops.h"
#include "model/context/model_context.h"
#include "model/profile/player_faction.h"
#include "model/profile/player_info.h"
#include "model/profile/user_profile.h"
#include "model/requirements/progress_predicates.h"
#include "model/requirements/ranges.h"
#include "model/requirements/requirements.h"
#include "model/rewards/user_boosts.h"

namespace vorn {

using config::TroopIdentityTemplate;
using config::TroopTemplate;

namespace {

// An unset range admits every value, so a record needs to set only the limits it cares about.
bool Admits(const veskel::Box<config::IntRange>& range, int32_t value) {
  return !range || IsInRange(range, value);
}

// ---- Troops ----

// The same troop of the other faction; null when there is none.
const TroopIdentityTemplate* GetRivalIdentity(const GameData& data,
                                              const TroopIdentityTemplate& identity) {
  // Goes from the identity to its upgrade path, across to the rival path, and back to the identity
  // there. A gap anywhere on the way ends in null.
  const auto* line = Find(data.troopUpgradePaths, [&](const config::TroopUpgradePath& path) {
    return path.troopIdentity_id == identity.id;
  });
  const config::TroopUpgradePath* rival = line ? line->rivalUpgradePath() : nullptr;
  return rival ? rival->troopIdentity() : nullptr;
}

// Counts the troops that pass every filter of the record and holds the count against the wanted
// quantity. Evaluate, the message and the progress bar all go through CountMatching, so they agree
// and share its remembered answer.
class TroopPredicate : public Predicate<config::TroopRequirement> {
 public:
  using Predicate::Predicate;

  bool Evaluate(const RequirementContext& context) const override {
    const int32_t count = CountMatching(context.profile);
    // With a range, too many fail as well as too few: for 3 to 5, a count of 2 fails and so does
    // 6. Without one, a single match is enough.
    return Record().quantityRequired ? IsInRange(Record().quantityRequired, count) : count > 0;
  }

  std::string GetShortMessage(const RequirementContext& context) const override {
    // The message is about the minimum alone and goes away once the count reaches it.
    if (CountMatching(context.profile) >= GetGoalProgress()) return {};
    return Lang::Tran("requires-n-troops", {{"NumberRequired", std::to_string(GetGoalProgress())}},
                      "Requires [NumberRequired] [UserFaction]");
  }

  std::string GetDescription(const RequirementContext& context) const override {
    const TroopIdentityTemplate* identity = WantedIdentity(context.profile);
    if (!identity) return {};
    return Lang::Tran("own-troop-description", {{"Troop", Lang::Tran(identity->name)}},
                      "Own [Troop]");
  }

  int32_t GetGoalProgress() const override {
    return Record().quantityRequired ? Record().quantityRequired->min : 0;
  }
  int32_t GetCurrentProgress(const RequirementContext& context) const override {
    return CountMatching(context.profile);
  }

 private:
  // Null when any will do.
  const TroopIdentityTemplate* WantedIdentity(const PlayerProfile& player) const {
    // With resolveFaction set, a record that names the other faction's troop is read as its
    // counterpart, so one record serves players of both factions. When there is no counterpart,
    // the troop stays as the record names it.
    const TroopIdentityTemplate* identity = Record().troopIdentityRequired();
    if (!identity || !Record().resolveFaction) return identity;
    if (SameRecord(identity->faction(), player.Faction().Faction())) return identity;
    const auto* rival = GetRivalIdentity(player.Context().Data(), *identity);
    return rival ? rival : identity;
  }

  int32_t CountMatching(const PlayerProfile& player) const {
    // The faction belongs to the key because WantedIdentity depends on it: the same troops can
    // give another count after the player's faction changes.
    const Count asked{player.Number(), player.Troops().Version(), player.Faction().Faction()};
    if (!last_.IsFor(asked)) {
      // The key is stored with a count of 0, and the real count is filled in below.
      last_ = asked;
      // Resolved once here and handed to Matches, so that the search through the upgrade paths
      // isn't repeated for each troop.
      const TroopIdentityTemplate* identity = WantedIdentity(player);
      const TroopList& troops = player.Troops().GetTroopsAvailableAcrossAllFactions();
      last_.count = static_cast<int32_t>(
          std::count_if(troops.begin(), troops.end(),
                        [&](const TroopTemplate* troop) { return Matches(*troop, identity); }));
    }
    return last_.count;
  }

  // All five filters must pass. Without a level range the troop must still be above level 0, so a
  // troop at level 0 counts only when the record's range lets it in.
  bool Matches(const TroopTemplate& troop, const TroopIdentityTemplate* identity) const {
    const auto isWanted = [](const auto* wanted, const auto* actual) {
      return !wanted || SameRecord(wanted, actual);
    };
    return (Record().levelRangeRequired ? IsInRange(Record().levelRangeRequired, troop.level)
                                        : troop.level > 0) &&
           Admits(Record().rarityStarRequired, GetStarRating(&troop)) &&
           isWanted(Record().specificTroopRequired(), troop.troopUpgradePath()) &&
           isWanted(Record().troopClassRequired(), GetTroopClass(&troop)) &&
           isWanted(identity, GetTroopIdentity(&troop));
  }

  // The last answer. Quests and screens ask again all the time, mostly about the same player.
  struct Count {
    // The first three fields are the key and the last is the answer. IsFor leaves the count out,
    // since a key that was only just put together still has 0 there.
    uint64_t player = 0;
    uint64_t troops = 0;
    const config::FactionConfig* faction = nullptr;
    int32_t count = 0;

    bool IsFor(const Count& asked) const {
      return player == asked.player && troops == asked.troops && faction == asked.faction;
    }
  };
  // Mutable because const questions refresh it. It holds one player's answer at a time, so asking
  // about two players in turn counts afresh each time.
  mutable Count last_;
};

// Asks about the target of the question, not about what the player owns. Each id list is a filter
// of its own: with two classes listed and the other lists empty, any troop of either class passes.
class IsTroopPredicate : public Predicate<config::IsTroopRequirement> {
 public:
  using Predicate::Predicate;

  bool Evaluate(const RequirementContext& context) const override {
    const auto* identity = GetTroopIdentity(veskel::As<TroopTemplate>(context.target));
    const auto admits = [](const std::vector<std::string>& ids, const std::string& id) {
      return ids.empty() || Contains(ids, id);
    };
    // Without a troop identity the answer is false, even when all three lists are empty.
    return identity && admits(Record().troopFaction_id, identity->faction_id) &&
           admits(Record().troopClass_id, identity->troopClass_id) &&
           admits(Record().troopIdentity_id, identity->id);
  }
};

// ---- Combiners, power cores, boosts ----

class CombinerPredicate : public Predicate<config::CombinerRequirement> {
 public:
  using Predicate::Predicate;

  bool Evaluate(const RequirementContext& context) const override {
    const auto& combiners = context.profile.Combiners().Combiners();
    return std::any_of(combiners.begin(), combiners.end(),
                       [this](const Combiner* combiner) { return Matches(*combiner); });
  }

  std::string GetDescription(const RequirementContext& context) const override {
    const config::CombinerIdentity* identity = Record().CombinerIdentityRequired();
    // A record that names no combiner accepts any, so there is nothing to put in the text.
    if (!identity) return {};
    // Either will do, so name the one that the player can have.
    if (!Record().factionSpecific && identity->rivalCombinerIdentity() &&
        !SameRecord(identity->faction(), context.profile.Faction().Faction())) {
      identity = identity->rivalCombinerIdentity();
    }
    const config::EntityCommonTemplate* common = identity->entityCommon();
    // The id serves as the text key when the combiner has no common record to take a name from.
    return Lang::Tran("own-combiner-description",
                      {{"Combiner", Lang::Tran(common ? common->name : identity->id)}},
                      "Own [Combiner]");
  }

 private:
  // A combiner counts only when it is unlocked and has a level record, which must be checked
  // before the level is read from it.
  bool Matches(const Combiner& combiner) const {
    const config::CombinerLevelTemplate* level = combiner.LevelTemplate();
    return combiner.Unlocked() && level && Admits(Record().levelRangeRequired, level->level) &&
           Admits(Record().rarityStarRequired, combiner.GetStarRating()) &&
           IsWanted(combiner.IdentityTemplate());
  }

  // Unless the record is faction specific, the rival is as good: a record that names A is also met
  // by B when B gives A as its rival. The link is read from the owned combiner, not from the
  // wanted one.
  bool IsWanted(const config::CombinerIdentity& identity) const {
    const std::string& wanted = Record().CombinerIdentityRequired_id;
    return !Record().CombinerIdentityRequired() || wanted == identity.id ||
           (!Record().factionSpecific && wanted == identity.rivalCombinerIdentity_id);
  }
};

// Holds when at least `count` cores pass the filters on kind, level and whether they are equipped.
// More than that does no harm, as there is no maximum.
class PowerCorePredicate : public Predicate<config::PowerCoreRequirement> {
 public:
  using Predicate::Predicate;

  bool Evaluate(const RequirementContext& context) const override {
    const UserProfile* user = UserFor(context.profile);
    // The cores belong to the user profile, so a player without one fails even a record with a
    // count of 0.
    if (!user) return false;
    const PowerCoreList& cores = user->PowerCores().Cores();
    return std::count_if(cores.begin(), cores.end(),
                         [this](const auto& core) { return Matches(*core); }) >= Record().count;
  }

 private:
  bool Matches(const PowerCore& core) const {
    const std::vector<std::string>& kinds = Record().powerCoreIds_id;
    // A core without a template passes only when the record lists no kinds. The template must be
    // checked before its id is read.
    return (kinds.empty() || (core.Template() && Contains(kinds, core.Template()->id))) &&
           core.LevelTO().powerCoreLevel >= Record().minLevel &&
           MatchesBooleanOrDontCare(core.IsEquipped(), Record().isEquipped);
  }
};

// Any owned boost will do; nothing in the record narrows it down.
class BattleBoostPredicate : public Predicate<config::BattleBoostRequirement> {
 public:
  using Predicate::Predicate;

  bool Evaluate(const RequirementContext& context) const override {
    const UserProfile* user = UserFor(context.profile);
    return user && !user->Boosts().GetOwnedBoosts().empty();
  }

  void Watch(PlayerProfile& profile, const std::function<void()>& recheck,
             RequirementWatch& watch) const override {
    // For a player without a user profile there is nothing to subscribe to, and Evaluate answers
    // false.
    if (UserProfile* user = UserFor(profile)) {
      watch.subscriptions.push_back(user->Boosts().changed.Subscribe(recheck));
    }
  }
};

// ---- Troop stories ----

// That of the troop or combiner which the requirement names; null for any other requirement.
const config::FactionConfig* GetFaction(const config::RequirementTemplate& requirement) {
  // The kind of the record decides where the faction is read from. A record of either kind that
  // names no identity gives null too, which keeps ShouldShowStory from telling a story for it.
  if (const auto* ofTroop = veskel::As<config::TroopRequirement>(&requirement)) {
    const TroopIdentityTemplate* identity = ofTroop->troopIdentityRequired();
    return identity ? identity->faction() : nullptr;
  }
  if (const auto* ofCombiner = veskel::As<config::CombinerRequirement>(&requirement)) {
    const config::CombinerIdentity* identity = ofCombiner->CombinerIdentityRequired();
    return identity ? identity->faction() : nullptr;
  }
  return nullptr;
}

// Holds while at least one of the story's requirements is met and still has its story untold. Null
// entries in the list are passed over.
class TroopStoryShouldShowPredicate : public Predicate<config::TroopStoryShouldShowRequirement> {
 public:
  using Predicate::Predicate;

  bool Evaluate(const RequirementContext& context) const override {
    const config::TroopStoryElement* story = Record().troopStory();
    if (!story) return false;
    const auto& requirements = story->troopRequirements();
    return std::any_of(requirements.begin(), requirements.end(), [&](const auto* requirement) {
      return requirement && ShouldShowStory(context.profile, *requirement, *story);
    });
  }

  void Watch(PlayerProfile& profile, const std::function<void()>& recheck,
             RequirementWatch& watch) const override {
    // The seen switches decide whether a story is still due, so a change of switches asks again.
    watch.subscriptions.push_back(profile.Info().switchesChanged.Subscribe(recheck));
  }
};

}  // namespace

// A new predicate class in this file needs its line here too, or no maker for its records is
// handed over.
void RegisterArmyPredicates(const PredicateCache::AddMaker& add) {
  AddPredicate<TroopPredicate>(add);
  AddPredicate<IsTroopPredicate>(add);
  AddPredicate<CombinerPredicate>(add);
  AddPredicate<PowerCorePredicate>(add);
  AddPredicate<BattleBoostPredicate>(add);
  AddPredicate<TroopStoryShouldShowPredicate>(add);
}

bool ShouldShowStory(PlayerProfile& profile, const config::RequirementTemplate& requirement,
                     const config::TroopStoryElement& story) {
  // The faction check does more than save work: without a faction GetStorySeenSwitch gives an
  // empty name, and HasSwitch would be asked about that.
  return story.storySeenSwitch() && GetFaction(requirement) &&
         Requirements::Eval(&requirement, {profile}) &&
         !profile.Info().HasSwitch(GetStorySeenSwitch(profile, requirement, story));
}

// A story about the player's own faction uses the plain switch id, and one about the other faction
// adds a suffix, so each is told once. For a Vorthane player, a Lumarch troop gives the id with
// the Lumarch suffix.
std::string GetStorySeenSwitch(const PlayerProfile& profile,
                               const config::RequirementTemplate& requirement,
                               const config::TroopStoryElement& story) {
  const config::FactionConfig* faction = GetFaction(requirement);
  if (!faction || story.storySeenSwitch_id.empty()) return {};
  if (SameRecord(faction, profile.Faction().Faction())) return story.storySeenSwitch_id;
  // Any faction but Lumarch takes the Vorthane suffix.
  const bool isLumarch = faction->id == Constants::FACTION_LUMARCH_ID;
  return story.storySeenSwitch_id + std::string(isLumarch ? Constants::FACTION_LUMARCH_SUFFIX
                                                          : Constants::FACTION_VORTHANE_SUFFIX);
}

StoryText GetStoryText(const PlayerProfile& profile, const config::RequirementTemplate& requirement,
                       const config::TroopStoryElement& story) {
  const config::FactionConfig* faction = GetFaction(requirement);
  if (!faction || !story.dialogueScript) return {};
  const std::string& key = story.dialogueScript->dialogue;
  // Without leave for another wording, or without a switch, the plain key is used whatever the
  // faction.
  const bool mayDiffer = story.allowAlternateFaction && story.storySeenSwitch();
  if (!mayDiffer || SameRecord(faction, profile.Faction().Faction())) return {key};
  // Unlike the switches, only Vorthane has a suffix for texts. A Lumarch story told to a Vorthane
  // player keeps the plain key but is still marked as the other faction's when that key has a
  // translation.
  const bool isVorthane = faction->id == Constants::FACTION_VORTHANE_ID;
  const std::string ofFaction =
      key + std::string(isVorthane ? Constants::FACTION_VORTHANE_SUFFIX : "");
  // A key without a translation falls back to the plain one, and then the mark stays off.
  return Lang::HasTran(ofFaction) ? StoryText{ofFaction, true} : StoryText{key};
}

}  // namespace vorn

// How a player comes to troops: by rewards, with his faction, and as developers wish.

#include "config/entities/entity_common.h"
#include "config/entities/factions.h"
#include "config/entities/levels.h"
#include "config/entities/same_record.h"
#include "config/entities/troop_progress.h"
#include "config/entities/troops.h"
#include "config/game_data.h"
#include "config/operations/rewards.h"
#include "foundation/logging/logger.h"
#include "model/army/troops/player_troops.h"
#include "model/context/model_context.h"
#include "model/context/player_actions.h"
#include "model/profile/player_faction.h"
#include "model/profile/user_profile.h"
#include "model/requirements/requirements.h"
#include "model/rewards/user_records.h"

namespace vorn {

// The player's record of the line, made at level 0 if there is none. Null for an unknown line, and
// for one whose troops can't be used.
OwnedTroop PlayerTroops::EnsureTroopLevelByUpgradePathId(std::string_view upgradePathId) {
  // The existing record comes first, so a line never gets a second one here. A new record is
  // locked, and a template without a faction gets none.
  if (OwnedTroop troop = GetTroopLevelByUpgradePathId(upgradePathId)) return troop;
  const GameData& data = Context().Data();
  const auto* locked = GetTroopLevel(data, data.GetTroopUpgradePathById(upgradePathId), 0);
  return GetTroopFaction(locked) ? Add(*locked) : nullptr;
}

// Doesn't look for an existing record of the line; the callers do that before. Unlock time and
// experience keep the defaults of a new record.
OwnedTroop PlayerTroops::Add(const config::TroopTemplate& troop) {
  model::TroopLevelTO to;
  to.troopId = troop.id;
  return roster_.Add(std::move(to));
}

bool PlayerTroops::UnlockTroop(const config::TroopUnlockReward& reward) {
  // Cleared before anything can fail, so that HasJustUnlockedTroop speaks of the latest reward
  // only. A reward for a troop that was unlocked before leaves it empty.
  justUnlockedTroop_.clear();
  const auto* line = GetTroopUpgradePath(reward, Profile().Faction().Faction());
  const OwnedTroop troop = line ? EnsureTroopLevelByUpgradePathId(line->id) : nullptr;
  if (!troop) {
    Logger::ErrorCh(LogChannels::Config, 63, "Can't add spark for",
                    reward.troopUpgradePath_id + ", troopLevel object not found and not creatable");
    return false;
  }
  // Raised for a duplicate too, and before the unlocking, so listeners may still see the troop at
  // level 0. A duplicate then ends with true, without the events of an unlocking.
  sparkAdded.Raise(troop);
  return !IsLocked(Context().Data(), troop.get()) || ApplyUnlockTroop(troop, *line);
}

const config::TroopUpgradePath* PlayerTroops::FindDuplicate(
    const config::BaseReward& reward) const {
  const auto* unlock = veskel::As<config::TroopUnlockReward>(&reward);
  const auto* line = unlock ? GetTroopUpgradePath(*unlock, Profile().Faction().Faction()) : nullptr;
  // Merely looks the record up, unlike UnlockTroop, which would create it. Asking about a reward
  // thus leaves the roster unchanged.
  const OwnedTroop troop = line ? GetTroopLevelByUpgradePathId(line->id) : nullptr;
  return troop && !IsLocked(Context().Data(), troop.get()) ? line : nullptr;
}

bool PlayerTroops::ApplyUnlockTroop(const OwnedTroop& troop, const config::TroopUpgradePath& line) {
  // Looked up before any change: if level 1 is missing, the record stays locked and no event of
  // the unlocking is raised.
  const config::TroopTemplate* unlocked = GetTroopLevel(Context().Data(), &line, 1);
  if (!unlocked) {
    Logger::ErrorCh(LogChannels::Config, 63, "Missing troop", line.id, "level 1");
    return false;
  }
  // The troop keeps the rest of its record, above all the experience that it gathered while it was
  // locked.
  roster_.Update(troop, [&](model::TroopLevelTO& to) {
    to.troopId = unlocked->id;
    to.unlockedTime = DateTimeToUnixMs(Context().Now());
  });
  upgradeFinished.Raise(-1, troop);
  troopUnlocked.Raise(troop);
  troopsChanged.Raise();

  // The rewards of level 1 follow the events, so listeners learn of this troop before anything
  // that its rewards bring. A profile without a user gets none.
  if (User() && !unlocked->upgradeRewards.empty()) {
    UserRecords& records = User()->Records();
    records.rewardQueue.EnqueueNoClaim(records.ApplyRewards(
        unlocked->upgradeRewards, {config::RewardSourceType::SrcTroopUnlock, unlocked->id}));
  }
  justUnlockedTroop_ = line.id;  // whatever the rewards have unlocked
  return true;
}

bool PlayerTroops::HasJustUnlockedTroop(std::string_view upgradePathId) const {
  // Stays true until the next call of UnlockTroop. The test for empty keeps an empty id from
  // matching when nothing was unlocked.
  return !justUnlockedTroop_.empty() && justUnlockedTroop_ == upgradePathId;
}

bool PlayerTroops::AddXpTroopXpReward(const config::AdminTroopXpReward& reward) {
  // Experience may arrive before the troop itself: a locked record is made to hold it, and
  // OfferEarnedLevels then leaves that one alone.
  const OwnedTroop troop = EnsureTroopLevelByUpgradePathId(reward.troopUpgradePath_id);
  if (!troop) return false;
  roster_.Update(troop, [&](model::TroopLevelTO& to) { to.xp += reward.xp; });
  OfferEarnedLevels(troop);
  return true;
}

void PlayerTroops::OfferEarnedLevels(const OwnedTroop& troop) {
  const config::TroopTemplate* reached = GetTemplate(Context().Data(), troop.get());
  // Starts without permission to ask, so a price that isn't met is put off instead of interrupting
  // what the player is doing.
  if (reached) RaiseAsEarned(reached->troopUpgradePath_id, /*mayAsk=*/false);
}

// An answer may come much later, so the troop is looked up anew each time.
void PlayerTroops::RaiseAsEarned(const std::string& upgradePathId, bool mayAsk) {
  // Handles one level per call and calls itself again for the next. At 200 required, a troop with
  // 200 xp goes on and one with 199 stops.
  ModelContext& context = Context();
  const OwnedTroop troop = GetTroopLevelByUpgradePathId(upgradePathId);
  // Only a reward of its own unlocks a troop. Until then the experience waits.
  if (!Profile().IsSessionUser() || IsLocked(context.Data(), troop.get())) return;
  const config::TroopTemplate* next =
      GetNextLevel(context.Data(), GetTemplate(context.Data(), troop.get()));
  // Levels with a stage are left to the workshop, so the climb ends in front of them.
  if (!next || next->troopStage || troop->xp < next->xpRequired) return;

  const auto price =
      Requirements::Eval(Requirements::GetTroopPredicate(*next, *User(), true, false), {*User()});
  // The first attempt ends here if the price isn't met. The queued one comes back with `mayAsk`
  // set and checks everything again; its key is the line's own.
  if (!price.passed && !mayAsk) {
    const auto ask = [this, upgradePathId] { RaiseAsEarned(upgradePathId, /*mayAsk=*/true); };
    return User()->QueueNonBattle(ask, "levels-" + upgradePathId);
  }
  // Captures the context rather than `this`, because the user may have gone or changed by the time
  // of the answer. The answer counts only if `next` is still the next level: a second answer for a
  // level already reached is dropped.
  price.Act([&context, upgradePathId, mayAsk, next](RequirementActionResult result) {
    if (!result.success || !context.user) return;
    PlayerTroops& troops = context.user->Troops();
    const OwnedTroop asked = troops.GetTroopLevelByUpgradePathId(upgradePathId);
    if (!asked || GetNextLevel(context.Data(), GetTemplate(context.Data(), asked.get())) != next) {
      return;
    }
    context.Actions().UpgradeTroopInstant(*context.user, asked->troopId);
    // Goes on only if the upgrade has really taken place; otherwise a refused one would be tried
    // again without end. `mayAsk` is handed on to the following levels.
    if (asked->troopId == next->id) troops.RaiseAsEarned(upgradePathId, mayAsk);
  });
}

void PlayerTroops::SetNewTroops(std::span<const config::TroopTemplate* const> troops,
                                bool ensureFaction, int32_t techniqueLevel) {
  // Null without `ensureFaction`, but also when the player has no faction yet; the given troops
  // are then taken unchanged.
  const config::FactionConfig* faction = ensureFaction ? Profile().Faction().Faction() : nullptr;
  roster_.RemoveKnown();
  for (auto& slot : slots_) {
    // The slot itself stays unlocked; an empty troop id marks it as free.
    if (slot) slot->troopId.clear();  // whoever was in the workshop is gone
  }
  for (const config::TroopTemplate* given : troops) {
    const auto* troop =
        faction ? GetEquivalentTroopForFaction(Context().Data(), given, faction) : given;
    // Left out are null entries and, with a faction, troops without a counterpart in it.
    if (!troop || (faction && !SameRecord(GetTroopFaction(troop), faction))) continue;
    model::TroopLevelTO to;
    to.troopId = troop->id;
    to.techniqueLevel = techniqueLevel;
    to.unlockedTime = DateTimeToUnixMs(Context().Now());
    roster_.Add(std::move(to));
  }
}

void PlayerTroops::PopulateFromPrototype(const config::PrototypeConfig& prototype) {
  // Troops of any faction are kept here, whatever the player's own is.
  SetNewTroops(prototype.troops(), false, prototype.techniqueLevel);
}

void PlayerTroops::EnsureDefaultTroops() {
  const config::FactionConfig* faction = Profile().Faction().Faction();
  if (!faction) return;
  // The line decides, not the level: a player who has raised a default troop keeps his record, and
  // calling this again adds nothing. None of the events of this class is raised.
  for (const config::TroopTemplate* troop : faction->seededTroops()) {
    if (!troop) {
      Logger::WarnCh(LogChannels::Config, "Null troop in seededTroops");
    } else if (!GetTroopLevelByUpgradePathId(troop->troopUpgradePath_id)) {
      Logger::Info("Adding troop to profile", troop->id);
      Add(*troop);
    }
  }
}

void PlayerTroops::PruneInvalidTroops() {
  const config::FactionConfig* faction = Profile().Faction().Faction();
  // Without a faction nothing is dropped, as there would be nothing to tell the player's own
  // troops by.
  if (faction && !Context().IsFeatureEnabled(ClientFeatureType::FactionSelect)) {
    roster_.RemoveKnown(/*allBut=*/faction);
  }
}

void PlayerTroops::SetOwnedTroopLevel(std::string_view upgradePathId, int32_t level,
                                      int32_t techniqueLevel) {
  const GameData& data = Context().Data();
  const OwnedTroop owned = GetTroopLevelByUpgradePathId(upgradePathId);
  const config::TroopTemplate* present = GetTemplate(data, owned.get());
  if (!present) return;
  // Level and technique are set independently: 3 and -1 move the troop to level 3 and leave its
  // technique. A level that the line lacks, or one tagged as hidden, leaves the troop id alone.
  const config::TroopTemplate* wanted = GetTroopLevel(data, present->troopUpgradePath(), level);
  roster_.Update(owned, [&](model::TroopLevelTO& to) {
    if (wanted && !HasTag(wanted, "hidden")) to.troopId = wanted->id;
    if (techniqueLevel >= 0) to.techniqueLevel = techniqueLevel;
  });
}

}  // namespace vorn

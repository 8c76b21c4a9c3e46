// Where a player's troops are sent: into battles and to outposts.

#include "config/entities/factions.h"
#include "config/entities/troop_progress.h"
#include "config/entities/troops.h"
#include "config/game_data.h"
#include "foundation/collections/lists.h"
#include "foundation/logging/logger.h"
#include "model/army/troops/player_troops.h"
#include "model/army/troops/return_times.h"
#include "model/context/analytics.h"
#include "model/context/home_world.h"
#include "model/context/model_context.h"
#include "model/profile/user_profile.h"

namespace vorn {

// ---- Battles ----

bool PlayerTroops::IsAvailableForBattle(const config::TroopTemplate* troop) const {
  if (!troop || troop->level <= 0) return false;
  // Needs the exact id, without the fallback to the line: for a troop owned at level 4 the
  // template of level 3 is refused. A start time of 0 means that no upgrade is running.
  const OwnedTroop owned = roster_.FindByTroopId(troop->id);
  return owned && owned->upgradeStageStartTime == 0;
}

TroopList PlayerTroops::GetTroopsAvailableForBattle() const {
  TroopList troops = GetTroopsAvailableForBattleIgnoringReturnTime();
  // Rest is tracked by line, so it's asked for the upgrade path and not for the level.
  std::erase_if(troops, [this](const config::TroopTemplate* troop) {
    return !CanTroopBeUsed(*this, troop->troopUpgradePath());
  });
  return troops;
}

TroopList PlayerTroops::GetTroopsAvailableForBattleIgnoringReturnTime() const {
  // A copy, since the roster's own list is shared with other callers and must not lose entries.
  TroopList troops = GetTroopsUnlocked(FactionId());
  std::erase_if(
      troops, [this](const config::TroopTemplate* troop) { return !IsAvailableForBattle(troop); });
  return troops;
}

void PlayerTroops::AddExperience(const model::BattleResultTO& result) {
  for (const model::TroopExperienceEarnedTO& earned : result.troopsExperienceEarned) {
    // Matched by line as well, since the troop may have been raised after the result was recorded.
    // An unknown troop is skipped and the others still get their share.
    const OwnedTroop troop = GetTroopLevelByTroopId(earned.troopId, true, true);
    if (!troop) {
      Logger::Warn("Earned xp on troop we don't have", earned.troopId);
      continue;
    }
    // Only adds up; levels are not raised here, that takes a call of OfferEarnedLevels.
    roster_.Update(troop, [&](model::TroopLevelTO& to) { to.xp += earned.xpEarned; });
    // Names the level that the player owns, which may differ from the one in the result. The
    // castle counts as destroyed from a value of 1 on, not for partial damage.
    TrackEvent(Context(), "troop.xp.gain",
               {{"transaction_id", result.battleId},
                {"ig_item", troop->troopId},
                {"ig_item_quantity", std::to_string(earned.xpEarned)},
                {"ig_item_currency_type", "troop_xp"},
                {"pv_battlezone", result.battleZoneId},
                {"pv_hq_destroy", AnalyticsFlag(result.castleDestruction >= 1)},
                {"ig_item_group", "xp"}});
  }
}

void PlayerTroops::AddReturnTimes(const model::BattleResultTO& result) {
  if (!IsReturnTimeEnabled(Context().Data())) return;
  for (const model::TroopUseTimeTO& use : result.troopLastUsedTimes) {
    if (const OwnedTroop troop = GetTroopLevelByTroopId(use.troopId, true, true)) {
      roster_.Update(troop, [&](model::TroopLevelTO& to) { to.lastUsedTime = use.lastUsedTime; });
    } else {
      Logger::Warn("Tried to set return time on troop we don't have", use.troopId);
    }
  }
  // Raised once after the loop, so that listeners find all the times already set.
  Context().events.remindersChanged.Raise();
}

void PlayerTroops::ClearTroopReturnTime(std::string_view troopId) {
  if (const OwnedTroop troop = GetTroopLevelByTroopId(troopId, true, true)) {
    // With 0 the rest counts from 1970, so the next usable time lies far in the past.
    roster_.Update(troop, [](model::TroopLevelTO& to) { to.lastUsedTime = 0; });
  }
}

int64_t PlayerTroops::GetTroopNextUsableTime(const config::TroopUpgradePath* upgradePath) const {
  const OwnedTroop owned = upgradePath ? GetTroopLevelByUpgradePathId(upgradePath->id) : nullptr;
  const config::TroopTemplate* troop = GetTemplate(Context().Data(), owned.get());
  // Last used at 1,000,000 ms with 90 seconds of rest gives 1,090,000 ms. The factor is 64 bits
  // wide so that long rests don't overflow. A troop that isn't owned gives 0.
  return troop ? owned->lastUsedTime + troop->returnTimeSeconds * int64_t{1000} : 0;
}

// ---- Outposts ----

bool PlayerTroops::IsAvailableForOutpost(const config::TroopTemplate* troop) const {
  if (!troop || troop->level <= 0) return false;
  // More lenient than for battles: another level of the line will do, and a missing record is no
  // obstacle. Only a running upgrade is.
  const OwnedTroop owned = GetTroopLevelByTroopId(troop->id, true, true);
  return !owned || owned->upgradeStageStartTime == 0;
}

bool PlayerTroops::IsAssignedToOutpost(const config::TroopTemplate* troop) const {
  if (!troop || troop->level <= 0) return false;
  const OwnedTroop owned = GetTroopLevelByTroopId(troop->id, true, true);
  // A troop in the workshop doesn't count as assigned, even while its record still names a
  // building.
  return owned && owned->upgradeStageStartTime == 0 && owned->assignedBuildingId != 0;
}

TroopList PlayerTroops::GetTroopsAvailableForOutpost(int32_t building) const {
  std::vector<const config::TroopIdentityTemplate*> busy;
  for (const OwnedTroop& owned : GetTroopLevels()) {
    // For building 7, a guard of building 3 is busy, while the guard of 7 itself can still be
    // chosen. What is barred is the identity, so other troops that share it drop out too.
    if (owned->assignedBuildingId > 0 && owned->assignedBuildingId != building) {
      busy.push_back(GetTroopIdentity(GetTemplate(Context().Data(), owned.get())));
    }
  }
  TroopList troops = GetTroopsUnlocked(FactionId());
  std::erase_if(troops, [&](const config::TroopTemplate* troop) {
    return Contains(busy, GetTroopIdentity(troop));
  });
  return troops;
}

const config::TroopTemplate* PlayerTroops::GetTroopAssignedToBuilding(int32_t building) const {
  // 0 means no building; without this test the first unassigned troop would be returned.
  if (building == 0) return nullptr;
  for (const OwnedTroop& owned : roster_.All()) {
    if (owned->assignedBuildingId == building) return GetTemplate(Context().Data(), owned.get());
  }
  return nullptr;
}

void PlayerTroops::AssignTroopToBuilding(const config::TroopTemplate& troop, int32_t building) {
  const config::FactionConfig* faction = GetTroopFaction(&troop);
  if (!faction || building == 0) return;
  // A copy of the list, because the updates in the loop change the roster, and its lists hold only
  // until the next change.
  const std::vector<OwnedTroop> troops = roster_.OfFaction(faction->id).records;
  for (const OwnedTroop& owned : troops) {
    const bool isChosen = owned->troopId == troop.id;
    // One pass releases the former guard and sets the new one. If A guards 7 and B, so far at 5,
    // is chosen for 7, A gets 0 and B gets 7, which also frees 5. All others are skipped.
    if (!isChosen && owned->assignedBuildingId != building) continue;
    roster_.Update(
        owned, [&](model::TroopLevelTO& to) { to.assignedBuildingId = isChosen ? building : 0; });
    // The world may not be there; then the records alone change.
    if (!isChosen && Profile().World()) Profile().World()->SetAssignedTroop(building, nullptr);
  }
}

}  // namespace vorn

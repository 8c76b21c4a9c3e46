/*
 * Answers what a screen shows about a troop: its state as combined flags, whether it has been
 * viewed, and whether something waits for the player. Each answer is worked out at the time of the
 * call from the record, the config and the user in the context, and nothing is kept. The context
 * may lack a user, so the functions check for one before they use the user's troops, resources or
 * roster data.
 */
#include "model/army/troops/troop_state.h"

#include <algorithm>

#include "config/entities/levels.h"
#include "config/entities/same_record.h"
#include "config/entities/techniques.h"
#include "config/entities/troop_progress.h"
#include "config/entities/troops.h"
#include "config/game_data.h"
#include "model/army/troops/player_troops.h"
#include "model/context/model_context.h"
#include "model/profile/user_profile.h"
#include "model/profile/user_rooster_data.h"

namespace vorn {
namespace {

bool IsAnySiblingNew(const ModelContext& context, const config::TroopIdentityTemplate* identity) {
  if (!context.user || !identity) return false;
  const std::vector<OwnedTroop>& troops = context.user->Troops().GetTroopLevels();
  return std::any_of(troops.begin(), troops.end(), [&](const OwnedTroop& owned) {
    const config::TroopTemplate* troop = GetTemplate(context.Data(), owned.get());
    // The troop being asked about is itself among the records, so one that is new and at least at
    // level 1 also counts as its own sibling.
    return troop && troop->level >= 1 && SameRecord(GetTroopIdentity(troop), identity) &&
           !HasBeenViewed(context, owned.get());
  });
}

TroopState GetTechniqueState(const ModelContext& context, const model::TroopLevelTO& owned,
                             const config::TroopTemplate* troop) {
  const config::TechniqueTemplate* technique = GetTechniqueForUpgrading(troop);
  if (!technique) return TroopState::None;
  // A technique level of 0 counts as 1, so a technique with a single level is at its maximum even
  // if the record says 0.
  if (GetMaxLevelNumber(technique) == std::max(owned.techniqueLevel, 1)) {
    return TroopState::TechniqueMaximum;
  }
  const bool canAfford =
      context.user &&
      context.user->resources.CanAfford(context.user->Troops().GetCostApplyUpgradeTechnique(owned));
  return canAfford ? TroopState::TechniqueUpgradeAvailable : TroopState::None;
}

}  // namespace

TroopState GetTroopState(const ModelContext& context, const model::TroopLevelTO* owned) {
  const GameData& data = context.Data();
  // The first two answers stand alone. A record must exist before its fields are read, and a
  // locked troop gets none of the flags below.
  if (!owned) return TroopState::MissingInAction;
  if (IsLocked(data, owned)) return TroopState::StasisLocked;

  TroopState state = TroopState::Unlocked;
  const config::TroopTemplate* troop = GetTemplate(data, owned);
  const config::TroopTemplate* next = GetNextLevel(data, troop);
  // At most one of these three flags is set. The stage is checked before the experience, because a
  // new stage isn't reached by a level-up. With 100 required, 99 sets nothing and 100 sets
  // Upgradeable.
  if (!next) {
    state |= TroopState::Maximum;
  } else if (next->troopStage) {
    state |= TroopState::StageUpgradeAvailable;
  } else if (owned->xp >= next->xpRequired) {
    state |= TroopState::Upgradeable;
  }
  if (owned->assignedBuildingId != 0) state |= TroopState::IsOnDefense;
  if (owned->upgradeStageStartTime != 0) state |= TroopState::IsStageUpgrading;
  // Without a user nothing counts as viewed, so the troop is shown as new.
  if (!HasBeenViewed(context, owned)) state |= TroopState::IsNew;
  if (IsAnySiblingNew(context, GetTroopIdentity(troop))) state |= TroopState::IsAnySiblingNew;
  return state | GetTechniqueState(context, *owned, troop);
}

bool HasBeenViewed(const ModelContext& context, const model::TroopLevelTO* owned) {
  const config::TroopTemplate* troop = GetTemplate(context.Data(), owned);
  return troop && context.user &&
         context.user->RoosterData().HasTroopBeenViewed(troop->troopUpgradePath_id);
}

int32_t GetRoosterValue(const ModelContext& context, const config::TroopUpgradePath* upgradePath) {
  if (!context.user || !upgradePath) return 0;
  const GameData& data = context.Data();
  const OwnedTroop owned = context.user->Troops().GetTroopLevelByUpgradePathId(upgradePath->id);
  if (IsLocked(data, owned.get())) return 0;
  const config::TroopTemplate* next = GetNextLevel(data, GetTemplate(data, owned.get()));
  // The result is 1 when the experience is enough for the next level, and 0 otherwise, also at the
  // highest level.
  return next && owned->xp >= next->xpRequired ? 1 : 0;
}

bool IsNewlyUnlocked(const ModelContext& context, std::string_view troopId) {
  if (!context.user) return false;
  const DateTime viewed =
      context.user->RoosterData().GetRoosterValueAsTime(RoosterType::TroopsViewTime);
  // A troop unlocked in the same millisecond as the last view doesn't count as new.
  return context.user->Troops().GetTroopUnlockTime(troopId) > DateTimeToUnixMs(viewed);
}

}  // namespace vorn

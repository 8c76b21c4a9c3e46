/*
 * Works out which troops a battle has brought to a new level, and raises the user's troops to what
 * they have earned. Both paths start from the experience listed in the battle's result.
 * FindNewLevels replays it on the records from before the battle and changes nothing of the
 * user's, while RaiseToEarnedLevels works on his present records and then may queue a prompt for
 * the workshop.
 */
#include "screens/battle/experience/earned_levels.h"

#include <utility>

#include "config/entities/troop_progress.h"
#include "config/game_data.h"
#include "foundation/collections/lists.h"
#include "model/army/troops/player_troops.h"
#include "records/config/entity.h"
#include "screens/army/workshop/workshop_prompt.h"
#include "screens/battle/experience/experience_count.h"
#include "session/session.h"
#include "sim/battle/setups/world_setup.h"
#include "sim/world/tile_world.h"

namespace vorn {
namespace {

bool ReachesNewLevel(const TroopGain& gain) {
  if (!gain.before) return false;
  ExperienceCount count(Data(), *gain.before, gain.earned.xpEarned);
  // The constructor may already have stepped up through experience that was waiting, so this is
  // the level after that, and only steps due to this battle count as new.
  const config::TroopTemplate* before = count.Level();
  count.JumpToEnd();
  // The levels are compared because JumpToEnd gives false when its only step leads to the top,
  // which is a new level all the same.
  return count.Level() != before;
}

// One prompt is enough for a battle.
void PointToWorkshop(TileWorld& battle) {
  for (const auto& earned : battle.Setup().PopulateToBattleResult(battle).troopsExperienceEarned) {
    const config::TroopTemplate* troop = Data().GetTroopById(earned.troopId);
    const OwnedTroop owned =
        troop ? User().Troops().GetTroopLevelByUpgradePathId(troop->troopUpgradePath_id) : nullptr;
    const config::TroopTemplate* reached = GetTemplate(Data(), owned.get());
    // ConsiderShowing stands last because it does more than ask: it marks the level as prompted
    // and queues the prompt. It must not run for a troop that fails the other tests.
    if (reached && IsReadyForWorkshop(Data(), owned.get()) &&
        !IsTroopAtMaxLevelCap(Data(), *reached) && WorkshopPrompt::ConsiderShowing(*reached)) {
      return;
    }
  }
}

}  // namespace

std::vector<TroopGain> FindNewLevels(TileWorld& battle) {
  std::vector<TroopGain> gains;
  for (auto& earned : battle.Setup().PopulateToBattleResult(battle).troopsExperienceEarned) {
    const auto* before = Find(battle.Setup().preBattleTroopLevels,
                              [&](const auto& level) { return level.troopId == earned.troopId; });
    // The record was looked up by earned.troopId above, before earned is moved from here.
    TroopGain gain{std::move(earned), before ? std::optional(*before) : std::nullopt};
    if (ReachesNewLevel(gain)) gains.push_back(std::move(gain));
  }
  return gains;
}

void RaiseToEarnedLevels(TileWorld& battle) {
  for (const auto& earned : battle.Setup().PopulateToBattleResult(battle).troopsExperienceEarned) {
    PlayerTroops& troops = User().Troops();
    troops.OfferEarnedLevels(troops.GetTroopLevelByTroopId(earned.troopId, true));
  }
  // This looks up the user's levels anew, so it comes after the loop has offered all the earned
  // ones.
  PointToWorkshop(battle);
}

}  // namespace vorn

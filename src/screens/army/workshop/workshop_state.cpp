/*
 * Answers from the user's home buildings and troops whether the workshop can take on work. A
 * workshop is recognised by its building type, TroopUpgrade, and the list may hold several or
 * none.
 */
#include "screens/army/workshop/workshop_state.h"

#include <algorithm>

#include "config/entities/troop_progress.h"
#include "model/army/troops/player_troops.h"
#include "model/context/home_world.h"
#include "records/config/entity.h"
#include "session/session.h"

namespace vorn {

bool IsWorkshopUnderConstruction() {
  const HomeWorld* home = User().World();
  return home && std::ranges::any_of(home->Buildings(), [](const HomeBuilding& each) {
           return each.workInProgress && each.building->type == config::BuildingType::TroopUpgrade;
         });
}

bool IsWorkshopFree() {
  // Either a troop in the works or building work on a workshop makes it busy. Having no workshop
  // at all still counts as free, so callers must ask for that separately.
  return User().Troops().GetUpgradingTroopId().empty() && !IsWorkshopUnderConstruction();
}

bool IsWorkshopTooLowFor(const config::TroopTemplate& troop) {
  const HomeWorld* home = User().World();
  if (!home) return false;
  bool isTooLow = false;
  for (const HomeBuilding& each : home->Buildings()) {
    if (each.building->type != config::BuildingType::TroopUpgrade) continue;
    // One workshop that can take the troop further settles it, whatever the others are. Without
    // any workshop the loop leaves isTooLow false.
    if (!IsTroopAtCap(Data(), troop, each.building)) return false;
    isTooLow = true;
  }
  return isTooLow;
}

}  // namespace vorn

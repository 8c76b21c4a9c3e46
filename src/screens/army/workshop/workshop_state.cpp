#include "screens/army/workshop/workshop_state.h"

#include <algorithm>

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
  return User().Troops().GetUpgradingTroopId().empty() && !IsWorkshopUnderConstruction();
}

}  // namespace vorn

#include "sim/host/home_actions.h"

#include "model/profile/player_profile.h"
#include "sim/world/buildings/entity_building.h"
#include "sim/world/buildings/stores/resource_harvest_entity.h"
#include "sim/world/entity/entity_owner.h"
#include "sim/world/world_player_info.h"

namespace vorn {

void HomeActions::FinishBuildingWork(EntityBuilding& building, bool) {
  building.FinishWork();
}

void HomeActions::HarvestResource(ResourceHarvestEntity& building) {
  const DateTime now = building.World().Now();
  const int32_t amount = building.GetResourceAmountForTime(now, true);
  building.Harvest(now, amount);
  if (PlayerProfile* profile = building.Owner().PlayerInfo().profile) {
    profile->resources.Add(building.ResourceType(), amount);
  }
}

}  // namespace vorn

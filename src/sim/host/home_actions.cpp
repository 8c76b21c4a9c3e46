/*
 * Carries out the player's building and harvest orders on the local model. Each order is first
 * made into a request by HomeRequests. Purchases and upgrades are then applied by HomeEffects, and
 * work that can end already is ended in the same call; a harvest changes the building and the
 * owner's resources directly.
 */
#include "sim/host/home_actions.h"

#include "model/profile/user_profile.h"
#include "sim/home/effects/home_effects.h"
#include "sim/home/effects/home_requests.h"
#include "sim/home/home_base.h"
#include "sim/world/buildings/entity_building.h"
#include "sim/world/buildings/stores/resource_harvest_entity.h"
#include "sim/world/entity/entity_owner.h"
#include "sim/world/world_player_info.h"

namespace vorn {

TileEntity& HomeActions::StartBuilding(UserProfile& user, const config::BuildingTemplate& building,
                                       TilePosition place) {
  TileEntity& entity =
      HomeEffects::Apply(user, HomeRequests::Buy(*FindHomeTileWorld(user), building, place));
  // Goes through the virtual method, so an override also learns of work that ends at once.
  if (entity.Building()->CanFinishWork()) FinishBuildingWork(*entity.Building());
  return entity;
}

void HomeActions::StartUpgrade(UserProfile& user, EntityBuilding& building,
                               const config::BuildingTemplate& target) {
  // Checked before anything is applied, so a building at work is neither paid for nor changed.
  if (building.WorkInProgress()) return;
  HomeEffects::Apply(user, HomeRequests::Upgrade(building, &target));
  if (building.CanFinishWork()) FinishBuildingWork(building);
}

void HomeActions::FinishBuildingWork(EntityBuilding& building) {
  building.FinishWork();
}

void HomeActions::HarvestResource(ResourceHarvestEntity& building) {
  const commands::ReqHarvestResource harvest = HomeRequests::Harvest(building);
  building.Harvest(UnixMsToDateTime(harvest.harvestTime), harvest.harvested->amount);
  // An owner without a profile gets nothing credited, though the building has been harvested all
  // the same.
  if (PlayerProfile* profile = building.Owner().PlayerInfo().profile) {
    profile->resources.Add(*harvest.harvested);
  }
}

}  // namespace vorn

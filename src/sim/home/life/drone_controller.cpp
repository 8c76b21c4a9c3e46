/*
 * Creates builder drones at their pads and hands them out to buildings under work. InitDrones
 * covers what is there at the start, and two subscriptions cover later work and pads that are
 * replaced. Both ways use AddDrone to fill the shared list and AssignDrone to search it in turn
 * for an idle drone.
 */
#include "sim/home/life/drone_controller.h"

#include <algorithm>
#include <chrono>

#include "config/game_data.h"
#include "sim/movement/home/drone_nav.h"
#include "sim/world/buildings/entity_building.h"
#include "sim/world/entity/entity_owner.h"
#include "sim/world/factories/entity_factory.h"
#include "sim/world/world_entities.h"

namespace vorn {
namespace {

constexpr std::chrono::seconds kNotWorthTheFlight{10};
constexpr uint32_t kMostOfAPad = 10;

}  // namespace

void DroneController::InitialEntitiesPopulated() {
  InitDrones();
  onWorkStarted_ = World().DefensiveOwner()->ownedBuildingStartUpgrade.Subscribe(
      [this](EntityBuilding& building) { HandleWorkStarted(building); });
  onEntityAdded_ =
      World().Entities().added.Subscribe([this](const TileEntity& entity) { FollowPad(entity); });
}

void DroneController::InitDrones() {
  std::vector<EntityBuilding*> sites;
  // A copy, because AddDrone puts new entities into the world during the loop. Sites wait until
  // the loop is over, so that drones of pads further on can serve them too.
  for (const TileEntity* entity : std::vector(World().Entities().All())) {
    EntityBuilding* building = entity->Building();
    if (!building || building->placementParent) continue;
    if (building->BeingUpgraded() || building->BeingBuilt()) {
      sites.push_back(building);
    } else if (building->Template().providesBuilder > 0) {
      AddDrone(*building);
    }
  }
  for (EntityBuilding* site : sites) AssignDrone(*site);
}

void DroneController::AddDrone(EntityBuilding& pad) {
  const config::TroopTemplate* drone = World().Data().Globals().defaultDroneTemplate();
  if (!drone) return;
  const TileEntity& entity = World().Factory().Add(*drone, *World().DefensiveOwner(), 0,
                                                   ToVector3(ToVector2(pad.CenterPosition())));
  if (auto* navigation = entity.FindComponent<DroneNav>()) {
    navigation->SetHome(pad);
    // The id is kept because FollowPad needs it to recognise the pad's next entity.
    drones_.push_back({navigation, pad.Entity().Id()});
  }
}

// The search starts one place further after each success, whichever drone was found. With three
// drones, a start at 1 and drone 1 busy, an idle drone 2 gets the work and the next search starts
// at 2. If all are busy or there are none, the target goes without.
void DroneController::AssignDrone(EntityBuilding& target) {
  if (nextDrone_ >= drones_.size()) nextDrone_ = 0;
  for (size_t i = 0; i < drones_.size(); ++i) {
    DroneNav& drone = *drones_[(nextDrone_ + i) % drones_.size()].navigation;
    if (drone.HasValidWork()) continue;
    drone.SetWork(&target);
    ++nextDrone_;
    return;
  }
}

void DroneController::HandleWorkStarted(EntityBuilding& building) {
  const config::BuildingTemplate& level = building.Template();
  const uint32_t brought = std::min(level.providesBuilder, kMostOfAPad);
  // Comes before the check on time, so that even a pad finished within seconds gets its drones,
  // and they can already help with this work.
  for (uint32_t i = 0; i < brought; ++i) AddDrone(building);
  if (building.GetTimeRemainingToFinish() <= kNotWorthTheFlight) return;
  const size_t needed = std::min<size_t>(level.requiresBuilder, drones_.size());
  for (size_t i = 0; i < needed; ++i) AssignDrone(building);
}

// After an upgrade or a stay in the editor's inventory a pad is a new entity with the old id.
void DroneController::FollowPad(const TileEntity& entity) {
  if (!entity.Building()) return;
  for (const Drone& drone : drones_) {
    if (drone.padId == entity.Id()) drone.navigation->SetHome(*entity.Building());
  }
}

}  // namespace vorn

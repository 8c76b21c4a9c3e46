// Gives each drone pad of a base its builder drones, and sends the idle ones to where work is done.
#pragma once

#include <cstddef>
#include <cstdint>
#include <vector>

#include "foundation/collections/event.h"
#include "sim/world/tile_world_component.h"

namespace vorn {

class DroneNav;
class EntityBuilding;
class TileEntity;

class DroneController : public TileWorldComponent {
 public:
  void InitialEntitiesPopulated() override;

 private:
  struct Drone {
    DroneNav* navigation;
    int32_t padId;
  };

  void InitDrones();
  void AddDrone(EntityBuilding& pad);
  void AssignDrone(EntityBuilding& target);
  void HandleWorkStarted(EntityBuilding& building);
  void FollowPad(const TileEntity& entity);

  std::vector<Drone> drones_;
  size_t nextDrone_ = 0;  // where the search for an idle one starts
  Subscription onWorkStarted_;
  Subscription onEntityAdded_;
};

}  // namespace vorn

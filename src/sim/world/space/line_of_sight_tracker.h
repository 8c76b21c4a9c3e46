// Works out which tiles each defence can see past the walls, and notes it in those tiles. It does a
// few defences in each tick: all of them at first, later those near a wall that fell.
#pragma once

#include <vector>

#include "foundation/collections/event.h"
#include "sim/world/tile_world_component.h"

namespace vorn {

class Bearings;
class TileEntity;

class WorldLineOfSightTracker : public TileWorldComponent {
 public:
  void InitialEntitiesPopulated() override;
  void Tick(float deltaTime) override;

  void QueueUpdateAllEntities();
  // Only a targetable building that is a threat, and none twice.
  void QueueEntityToUpdate(TileEntity& entity);

 private:
  void EntityRemoved(const TileEntity& entity);
  Bearings& BearingsOf(const TileEntity& viewer);

  std::vector<TileEntity*> entitiesToUpdate_;
  std::vector<Bearings*> bearings_;
  Subscription onEntityRemoved_;
};

}  // namespace vorn

// Pushes units that overlap apart, a little in each tick, after they have all made their own moves.
// Of a pair only the one that came into the world first gives way.
#pragma once

#include <vector>

#include "sim/world/tile_world_component.h"

namespace vorn {

class EntityPosition;

class TileWorldEntityDecollider : public TileWorldComponent {
 public:
  // Positions with weight do both themselves.
  void Add(EntityPosition& position) { collidables_.push_back(&position); }
  void Remove(const EntityPosition& position);

  void Tick(float deltaTime) override;

 private:
  std::vector<EntityPosition*> collidables_;
};

}  // namespace vorn

/*
 * Ties a component to its world exactly once; a second attempt throws.
 */
#include "sim/world/tile_world_component.h"

#include <stdexcept>

namespace vorn {

void TileWorldComponent::SetWorld(TileWorld& world) {
  if (world_) throw std::logic_error("Already has parent TileWorld.");
  world_ = &world;
}

}  // namespace vorn

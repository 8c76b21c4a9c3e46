/*
 * On removal or disruption, calls NearbyObstacleDestroyed for the entities within the broadcast
 * range of the building's centre, passing over those without navigation.
 */
#include "sim/world/entity/entity_nav_obstacle.h"

#include "sim/movement/entity_navigation.h"
#include "sim/world/space/tile_map.h"

namespace vorn {

void EntityNavObstacle::BroadcastRemoval() const {
  const auto tell = [](TileEntity& entity, float distance) {
    if (entity.Navigation()) entity.Navigation()->NearbyObstacleDestroyed(entity, distance);
    return true;
  };
  Tiles().ForEachEntityInRange(CenterPosition(), {.max = static_cast<float>(broadcastRange_)},
                               tell);
}

}  // namespace vorn

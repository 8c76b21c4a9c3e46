/*
 * Fills the scene's y, its height axis, from the simulation's z once the subclass has projected
 * the position.
 */
#include "sim/movement/vehicles/vehicle_sub_navigation.h"

#include "sim/world/entity/tile_entity.h"

namespace vorn {

Vector3 VehicleSubNavigation::GetProjectedViewPositionAtHeight(float deltaTime) const {
  Vector3 position = GetProjectedViewPosition(deltaTime);
  position.y = entity_.CenterPosition().z;
  return position;
}

}  // namespace vorn

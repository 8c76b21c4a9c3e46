/*
 * Keeps the marks on the tile map in step with the route, laying them for a whole route and
 * lifting them one by one or all together.
 */
#include "sim/movement/units/robot_route.h"

#include "sim/world/space/tile_map.h"
#include "sim/world/world_determinism.h"

namespace vorn {

void RobotRoute::MarkTiles(const TileWorld& world) {
  clearsWithoutTrace_ = true;
  if (world.Determinism().Paused()) return;
  for (const Vector3 waypoint : waypoints_) {
    // One refusal settles it, since Clear takes a step off each waypoint's tile whatever the map
    // answered here.
    if (!world.Tiles().AddRobotPathStep(waypoint)) clearsWithoutTrace_ = false;
  }
}

Vector3 RobotRoute::TakeNext(const TileWorld& world) {
  const Vector3 next = waypoints_.front();
  waypoints_.erase(waypoints_.begin());
  if (!world.Determinism().Paused()) world.Tiles().RemoveRobotPathStep(next);
  return next;
}

void RobotRoute::Clear(const TileWorld& world) {
  if (!world.Determinism().Paused()) {
    for (const Vector3 waypoint : waypoints_) world.Tiles().RemoveRobotPathStep(waypoint);
  }
  waypoints_.clear();
  clearsWithoutTrace_ = false;
}

}  // namespace vorn

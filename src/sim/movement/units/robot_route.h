// The waypoints that a ground robot has yet to walk to. A route makes its tiles dearer for later
// searches, so that troops spread over the ground.
#pragma once

#include <span>

#include "foundation/collections/small_vector.h"
#include "foundation/math/vector3.h"

namespace vorn {

class TileWorld;

class RobotRoute {
 public:
  std::span<const Vector3> Waypoints() const { return waypoints_; }
  bool Empty() const { return waypoints_.empty(); }

  void Append(Vector3 waypoint) {
    waypoints_.push_back(waypoint);
    clearsWithoutTrace_ = false;
  }
  // These three leave the tiles alone while the world's determinism is paused. The last two take
  // the mark off a waypoint's tile whether or not this route put one there.
  void MarkTiles(const TileWorld& world);
  Vector3 TakeNext(const TileWorld& world);  // there must be one
  void Clear(const TileWorld& world);
  // Right after MarkTiles: whether Clear would leave every tile exactly as it was before.
  bool ClearsWithoutTrace() const { return clearsWithoutTrace_; }

 private:
  SmallVector<Vector3, 48> waypoints_;
  bool clearsWithoutTrace_ = false;
};

}  // namespace vorn

// What an attacking robot does about the things right in front of it: it slows down for them, makes
// an enemy building its target, or stops to think again.
#pragma once

#include <cstdint>
#include <span>

#include "foundation/math/vector3.h"

namespace vorn {

class EntityNavigation;
class TileEntity;

enum class WayAhead : uint8_t { Clear, Crowded, Barred };

// Looks the way of the robot's velocity and along its waypoints. It may change the robot's target.
WayAhead CheckObstacleTowardsTravel(EntityNavigation& robot, std::span<const Vector3> waypoints);

// The point just outside the robot's body.
Vector3 ProbeTowards(const TileEntity& robot, Vector3 direction);

}  // namespace vorn

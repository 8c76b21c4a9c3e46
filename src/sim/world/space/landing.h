// Where the shuttle lands that brings troops to a point of the map.
#pragma once

#include "foundation/math/vector3.h"
#include "records/forward.h"

namespace vorn {

class TileWorld;

// At the origin and without a zone when there is no place to land.
struct LandingSpot {
  Vector3 position;
  const config::LandingPadTemplate* zone = nullptr;
};

// The nearest tile of a zone that has no shuttle on it or next to it.
LandingSpot CalculateLandingPositionForShuttle(float x, float y, const TileWorld& world);

// Nobody asks for it yet: in a battle none lands.
bool ShuttleExistsForTroop(const config::TroopTemplate& troop, const TileWorld& world);
// Where the troop's shuttle has landed, or would.
Vector3 GetShuttleSpawnPointForTroop(const config::TroopTemplate& troop, const TileWorld& world,
                                     float x, float y);

}  // namespace vorn

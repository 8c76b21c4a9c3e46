// Whether anything stands on the straight line between two points.
#pragma once

#include "foundation/math/vector3.h"

namespace vorn {

class TileEntity;
class TileWorld;

// What counts beside walls, which always do.
struct CheckTileParameters {
  bool includeBuildings = false;           // where they block paths
  bool includeNonCanvasWalkables = false;  // all that the troops of a home base walk around
  bool includeOtherBots = false;           // a unit whose body holds `outerPosition`
  Vector3 outerPosition = {};
};

// The first thing in the way. Null when there is none or that is `target`, which may be null.
TileEntity* IsPathBlocked(Vector3 start, Vector3 end, const TileWorld& world,
                          const TileEntity* target, const CheckTileParameters& parameters = {});

}  // namespace vorn

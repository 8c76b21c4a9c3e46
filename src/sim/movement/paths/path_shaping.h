// What walkers do before and after a search: keep its goal near the map, cut the path short, and
// look for walls on it.
#pragma once

#include <span>

#include "foundation/math/vector2.h"
#include "sim/world/space/path_blocking.h"

namespace vorn {

class TileMap;

// At most half a tile beyond the edges.
Vector2 ClampToMap(Vector2 goal, const TileMap& tiles);

// The rest of a path for one who walks straight to the furthest point that it can: that point comes
// second. `target` may be null; the line to it counts as clear.
std::span<const Vector2> CutShort(std::span<const Vector2> path, const TileEntity& walker,
                                  const TileEntity* target, const CheckTileParameters& obstacles);

// The first wall that can be attacked among those that the path runs through or squeezes between.
TileEntity* FindWallOnPath(std::span<const Vector2> path, const TileMap& tiles);

}  // namespace vorn

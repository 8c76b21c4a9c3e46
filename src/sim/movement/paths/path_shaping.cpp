/*
 * Works on paths as spans of points, one per tile, and asks the map or the line of walk about
 * them. Nothing is copied: a shortened path is a view into the caller's points, which must outlive
 * it.
 */
#include "sim/movement/paths/path_shaping.h"

#include "sim/world/space/tile_map.h"

namespace vorn {
namespace {

TileEntity* WallAt(const TileMap& tiles, float x, float y) {
  const TileContainer* tile = tiles.Get(x, y);
  return tile ? tile->GetWallSegment() : nullptr;
}

// A diagonal step from (1, 1) to (2, 2) meets a wall only if both (2, 1) and (1, 2) have one, and
// the latter is given.
TileEntity* WallOfStep(const TileMap& tiles, Vector2 from, Vector2 to) {
  if (TileEntity* wall = WallAt(tiles, to.x, to.y)) return wall;
  const bool diagonal = from.x != to.x && from.y != to.y;
  return diagonal && WallAt(tiles, to.x, from.y) ? WallAt(tiles, from.x, to.y) : nullptr;
}

}  // namespace

Vector2 ClampToMap(Vector2 goal, const TileMap& tiles) {
  return {std::clamp(goal.x, -0.5f, static_cast<float>(tiles.Width()) + 0.5f),
          std::clamp(goal.y, -0.5f, static_cast<float>(tiles.Height()) + 0.5f)};
}

std::span<const Vector2> CutShort(std::span<const Vector2> path, const TileEntity& walker,
                                  const TileEntity* target, const CheckTileParameters& obstacles) {
  // From the far end, so the first clear point is the furthest. Point 1 needs no test, as the
  // whole path already has it second.
  for (size_t i = path.size(); i-- > 2;) {
    if (!IsPathBlocked(walker.CenterPosition(), ToVector3(path[i]), walker.World(), target,
                       obstacles)) {
      return path.subspan(i - 1);
    }
  }
  return path;
}

TileEntity* FindWallOnPath(std::span<const Vector2> path, const TileMap& tiles) {
  for (size_t i = 1; i < path.size(); ++i) {
    TileEntity* wall = WallOfStep(tiles, path[i - 1], path[i]);
    if (wall && wall->Targetable()) return wall;
  }
  return nullptr;
}

}  // namespace vorn

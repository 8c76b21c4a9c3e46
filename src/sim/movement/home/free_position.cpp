/*
 * Draws a random point in a square and searches outwards from it, tile by tile, for one that
 * exists and holds no building in the way.
 */
#include "sim/movement/home/free_position.h"

#include <algorithm>

#include "sim/world/space/tile_map.h"

namespace vorn {
namespace {

constexpr float kRimKeptClear = 2;  // [tiles]

// In ever larger squares. On a base without any room it gives the last place that it looked at.
Vector2 GetFreePositionNear(const TileMap& map, Vector2 desired) {
  const auto awayFromRim = [](float position, int32_t length) {
    // On a side of 50 tiles, positions from 2 to 48 pass, both ends included.
    return position >= kRimKeptClear && position <= static_cast<float>(length) - kRimKeptClear;
  };
  Vector2 last = desired;
  // Each pass goes over the inner squares again, which have already failed. Twice the longer side
  // lets the search cross the whole base even from a point at its far end.
  for (int32_t ring = 0; ring < 2 * std::max(map.Width(), map.Height()); ++ring) {
    for (int32_t x = -ring; x <= ring; ++x) {
      for (int32_t y = -ring; y <= ring; ++y) {
        const Vector2 candidate = desired + TilePosition{x, y}.ToVector2();
        if (!awayFromRim(candidate.x, map.Width()) || !awayFromRim(candidate.y, map.Height())) {
          continue;
        }
        last = candidate;
        const TileContainer* tile = map.Get(candidate.x, candidate.y);
        if (tile && !tile->GetNonCanvasWalkableBuilding()) return candidate;
      }
    }
  }
  return last;
}

}  // namespace

Vector2 FreePositionInSquare(TileWorld& world, Vector2 corner, float side) {
  const float x = corner.x + world.UnSyncedRandom().GetFloat() * side;
  const float y = corner.y + world.UnSyncedRandom().GetFloat() * side;
  return GetFreePositionNear(world.Tiles(), {x, y});
}

Vector2 FreePositionOnBase(TileWorld& world) {
  // Both coordinates are drawn from 10 to 40.
  return FreePositionInSquare(world, {10, 10}, 30);
}

}  // namespace vorn

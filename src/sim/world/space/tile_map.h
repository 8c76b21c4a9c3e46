// A world's grid: a container for each tile of the playable ground and of a margin around it. It
// finds tiles, the entities near a point, and paths. Every walk here goes on for as long as its
// visitor gives true; a visitor may move, add and remove entities, and may search again.
#pragma once

#include <algorithm>
#include <cstdint>
#include <cstdlib>
#include <memory>

#include "sim/movement/paths/path_points.h"
#include "sim/world/space/entity_visits.h"
#include "sim/world/space/tile_area.h"
#include "sim/world/space/tile_container.h"
#include "sim/world/tile_world_component.h"

namespace vorn {

class PathFinder;
class PathFinderControls;

// Which entities a range search offers: those from `min` to `max` tiles away, heights included.
struct SearchRange {
  float min = 0;
  float max = 0;
  bool usePhysicalRadius = false;      // to an entity's outline rather than to its centre
  float additionalPhysicalRadius = 0;  // and from so far around the point
  // None of this owner's. A defence that says so passes over its own base without a look at it.
  const EntityOwner* except = nullptr;
};

class TileMap : public TileWorldComponent {
 public:
  static constexpr int32_t kMargin = 8;     // [tiles] beyond each edge
  static constexpr int32_t kMaxSide = 232;  // [tiles]

  TileMap();
  ~TileMap() override;
  // Throws std::invalid_argument for a ground that is too small or too large.
  void SetWorld(TileWorld& world) override;
  void Tick(float deltaTime) override;

  // ---- Tiles ----
  int32_t Width() const { return width_; }
  int32_t Height() const { return height_; }
  const TileArea& Grid() const { return grid_; }  // with the margin
  // On the playable ground, which lacks its cut corners.
  bool InRange(int32_t x, int32_t y) const;
  bool InRange(float x, float y) const { return InRange(FloorToInt(x), FloorToInt(y)); }

  // Null beyond the margin.
  TileContainer* Get(int32_t x, int32_t y) const {
    return grid_.Contains(x, y) ? &At(x, y) : nullptr;
  }
  TileContainer* Get(float x, float y) const { return Get(FloorToInt(x), FloorToInt(y)); }
  TileContainer* Get(Vector3 point) const { return Get(point.x, point.y); }
  // Null off the playable ground.
  TileContainer* GetBounded(int32_t x, int32_t y) const {
    return InRange(x, y) ? &At(x, y) : nullptr;
  }

  bool TileIsClearForDriving(int32_t x, int32_t y) const;  // no wall or blocking building
  bool TileIsClearForConga(int32_t x, int32_t y) const;    // no wall, building or obstacle
  // The outermost tiles only on the sides that the setup opens.
  bool IsTileWithinWalkableBoundsForCanvas(int32_t x, int32_t y) const;

  // ---- Walks over tiles: visit(TileContainer&) ----
  // Column by column. False when the visitor stopped it.
  template <class Visit>
  bool ForEachTileContainerInArea(TileArea area, Visit visit) const;
  // The square ring `ring` tiles from the tile in which `center` lies: top, right, bottom, left. A
  // side that starts off the grid is left out; none starts outside `starts`.
  template <class Visit>
  bool ForEachTileOnRing(Vector3 center, int32_t ring, const TileArea& starts, Visit visit) const;

  // ---- Walks over entities ----
  // visit(TileEntity&, float distance), once for each; a distance is never less than 0.
  template <class Visit>
  void ForEachEntityInRange(Vector3 center, SearchRange range, Visit visit);
  // visit(TileEntity&), ring after ring, once for each tile that an entity covers.
  template <class Visit>
  void ForEachEntityInSpiralSearch(Vector3 center, Visit visit) const;
  // visit(TileEntity&), the last comer first. False when the visitor stopped it.
  template <class Visit>
  static bool ForEachEntityInTile(const TileContainer& tile, Visit&& visit);

  // ---- Paths ----
  // Empty when there is none. Which of several equal ones it is depends on the tick.
  PathPoints FindPath(Vector2 start, Vector2 end, PathFinderControls& controls);
  const PathFinder& Finder() const { return *pathFinder_; }
  // A waypoint makes its tile dearer for later routes, so that troops spread. Nothing off the grid.
  // Gives whether removing it would bring back the very same cost, which rounding may prevent.
  bool AddRobotPathStep(Vector3 waypoint);
  void RemoveRobotPathStep(Vector3 waypoint);

  // ---- What is left of this tick's budgets, for those who can wait ----
  bool HasCycleToPathFind() const;
  bool HasCycleToSearchEntity() const { return entitySearchesThisTick_ < kEntitySearchesPerTick; }
  void SearchedEntity() { ++entitySearchesThisTick_; }

 private:
  static constexpr int32_t kEntitySearchesPerTick = 6;

  TileContainer& At(int32_t x, int32_t y) const {
    return tiles_[static_cast<size_t>((x + kMargin) * fullHeight_ + (y + kMargin))];
  }

  int32_t width_ = 0;
  int32_t height_ = 0;
  int32_t fullHeight_ = 0;
  TileArea grid_;
  std::unique_ptr<TileContainer[]> tiles_;  // column after column
  std::unique_ptr<PathFinder> pathFinder_;
  EntityVisits::Counter rangeSearches_;
  int64_t pathFindCostsThisTick_ = 0;
  int32_t entitySearchesThisTick_ = 0;
};

// visit(TilePosition) for both ends and the tiles between them, each beside the one before. Nobody
// needs it yet.
template <class Visit>
void VisitAllOnLine(TilePosition from, TilePosition to, Visit visit) {
  const int64_t across = std::abs(int64_t{to.x} - from.x);
  const int64_t along = std::abs(int64_t{to.y} - from.y);
  int64_t error = across - along;
  for (TilePosition tile = from; visit(tile) && tile != to;) {
    if (2 * error > -along) {
      error -= along;
      tile.x += from.x < to.x ? 1 : -1;
    } else {
      error += across;
      tile.y += from.y < to.y ? 1 : -1;
    }
  }
}

template <class Visit>
bool TileMap::ForEachTileContainerInArea(TileArea area, Visit visit) const {
  area = area.Within(grid_);
  for (int32_t x = area.minX; x <= area.maxX; ++x) {
    for (int32_t y = area.minY; y <= area.maxY; ++y) {
      if (!visit(At(x, y))) return false;
    }
  }
  return true;
}

template <class Visit>
bool TileMap::ForEachTileOnRing(Vector3 center, int32_t ring, const TileArea& starts,
                                Visit visit) const {
  const TilePosition middle = TilePosition::Truncated(center);
  const int32_t left = middle.x - ring, right = middle.x + ring;
  const int32_t bottom = middle.y - ring, top = middle.y + ring;
  const TileArea walkable = TileArea{left, bottom, right, top}.Within(grid_);
  const auto walk = [&](TilePosition tile, TilePosition step, const TileArea& side) {
    for (; side.Contains(tile.x, tile.y); tile = tile + step) {
      if (!visit(At(tile.x, tile.y))) return false;
    }
    return true;
  };
  return walk({std::max(left, starts.minX), top}, {1, 0}, walkable) &&
         walk({right, std::min(top - 1, starts.maxY)}, {0, -1}, walkable) &&
         walk({std::min(right - 1, starts.maxX), bottom}, {-1, 0}, walkable) &&
         walk({left, std::max(bottom + 1, starts.minY)}, {0, 1},
              walkable.Within({left, bottom, right, top - 1}));
}

template <class Visit>
bool TileMap::ForEachEntityInTile(const TileContainer& tile, Visit&& visit) {
  // A visit may shorten the list.
  for (size_t i = tile.entities_.size(); i > 0; i = std::min(i - 1, tile.entities_.size())) {
    if (!visit(*tile.entities_[i - 1])) return false;
  }
  return true;
}

template <class Visit>
void TileMap::ForEachEntityInRange(Vector3 center, SearchRange range, Visit visit) {
  EntityVisits visits(rangeSearches_);
  const auto offer = [&](TileEntity& entity) -> bool {
    if (&entity.Owner() == range.except) return true;
    EntityPosition& position = entity.Position();
    if (!visits.Meet(position)) return true;
    float distance = range.usePhysicalRadius
                         ? position.GetDistanceFromOuter(center) - range.additionalPhysicalRadius
                         : position.GetDistance(center);
    if (distance < 0) distance = 0;
    return !(distance >= range.min && distance <= range.max) || visit(entity, distance);
  };
  ForEachTileContainerInArea({FloorToInt(center.x - range.max), FloorToInt(center.y - range.max),
                              CeilToInt(center.x + range.max), CeilToInt(center.y + range.max)},
                             [&](const TileContainer& tile) {
                               return !tile.HoldsOthersThan(range.except) ||
                                      ForEachEntityInTile(tile, offer);
                             });
}

template <class Visit>
void TileMap::ForEachEntityInSpiralSearch(Vector3 center, Visit visit) const {
  const auto visitTile = [&](const TileContainer& tile) {
    return ForEachEntityInTile(tile, visit);
  };
  for (int32_t ring = 0; ring < std::max(width_, height_); ++ring) {
    if (!ForEachTileOnRing(center, ring, {0, 0, width_, height_}, visitTile)) return;
  }
}

}  // namespace vorn

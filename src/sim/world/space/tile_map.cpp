/*
 * Lays out the grid of tiles with its margin, tells which tiles can be stood on or driven over,
 * and runs path searches. SetWorld comes before all else: it fixes the sizes that tile indexes are
 * computed from, fills the tiles and hands them to the path finder. Searches charge their cost to
 * a sum that Tick clears.
 */
#include "sim/world/space/tile_map.h"

#include <limits>
#include <stdexcept>
#include <utility>

#include "sim/battle/setups/world_setup.h"
#include "sim/movement/paths/path_finder.h"
#include "sim/world/tile_world.h"

namespace vorn {
namespace {

// At most 232 + 2 * 8 = 248 tiles a side, or 248 * 248 = 61504 in all, so that a PathNodeId can
// number each tile of the grid.
constexpr int32_t kMaxFullSide = TileMap::kMaxSide + 2 * TileMap::kMargin;
static_assert(kMaxFullSide * kMaxFullSide <= std::numeric_limits<PathNodeId>::max());

// Whether `fits(steps from the corner, depth of its cut, whether it is open to walkers)` holds for
// all four corners of the ground.
template <class Fits>
bool ForAllCorners(const WorldSetup& setup, int64_t x, int64_t y, Fits fits) {
  const int64_t fromRight = setup.width - 1 - x;
  const int64_t fromTop = setup.height - 1 - y;
  return fits(x + y, setup.cutBottomLeft, setup.walkBottomLeft) &&
         fits(fromRight + y, setup.cutBottomRight, setup.walkBottomRight) &&
         fits(x + fromTop, setup.cutTopLeft, setup.walkTopLeft) &&
         fits(fromRight + fromTop, setup.cutTopRight, setup.walkTopRight);
}

// A tile on two edges belongs to the first of them here.
bool IsOnClosedEdge(const WorldSetup& setup, int32_t x, int32_t y) {
  if (x <= 0) return !setup.walkLeft;
  if (x >= setup.width - 1) return !setup.walkRight;
  if (y <= 0) return !setup.walkBottom;
  return y >= setup.height - 1 && !setup.walkTop;
}

}  // namespace

TileMap::TileMap() = default;
TileMap::~TileMap() = default;

void TileMap::SetWorld(TileWorld& world) {
  TileWorldComponent::SetWorld(world);
  width_ = world.Setup().width;
  height_ = world.Setup().height;
  if (width_ < 0 || height_ < 0) throw std::invalid_argument("Map size too small.");
  if (width_ > kMaxSide || height_ > kMaxSide) throw std::invalid_argument("Map size too large.");

  grid_ = {-kMargin, -kMargin, width_ + kMargin - 1, height_ + kMargin - 1};
  // At() multiplies by this, so it must be set before the loop below. With a height of 44 it is
  // 60, and tile (0, 0) lies at index 8 * 60 + 8 = 488.
  fullHeight_ = height_ + 2 * kMargin;
  tiles_ = std::make_unique_for_overwrite<TileContainer[]>(
      static_cast<size_t>((width_ + 2 * kMargin) * fullHeight_));
  for (int32_t x = grid_.minX; x <= grid_.maxX; ++x) {
    for (int32_t y = grid_.minY; y <= grid_.maxY; ++y) At(x, y).position_ = {x, y};
  }
  pathFinder_ = std::make_unique<PathFinder>(tiles_.get(), grid_);
}

void TileMap::Tick(float /*deltaTime*/) {
  pathFindCostsThisTick_ = 0;
  entitySearchesThisTick_ = 0;
}

bool TileMap::InRange(int32_t x, int32_t y) const {
  // With a cut of 3, tile (0, 2) is 2 steps from its corner and off the ground; (1, 2), at 3
  // steps, is on it.
  return x >= 0 && x < width_ && y >= 0 && y < height_ &&
         ForAllCorners(World().Setup(), x, y,
                       [](int64_t steps, int32_t cut, bool /*open*/) { return steps >= cut; });
}

// Stricter than InRange() at a closed corner: with a cut of 3, tiles at 3 steps are refused too.
// An open corner refuses nothing, not even the tiles cut away.
bool TileMap::IsTileWithinWalkableBoundsForCanvas(int32_t x, int32_t y) const {
  const WorldSetup& setup = World().Setup();
  return !IsOnClosedEdge(setup, x, y) &&
         ForAllCorners(setup, x, y,
                       [](int64_t steps, int32_t cut, bool open) { return open || steps > cut; });
}

bool TileMap::TileIsClearForDriving(int32_t x, int32_t y) const {
  const TileContainer* tile = Get(x, y);
  return tile && !tile->GetWallOrBlockingBuilding();
}

bool TileMap::TileIsClearForConga(int32_t x, int32_t y) const {
  const TileContainer* tile = Get(x, y);
  return tile && !tile->GetWallOrBuildingOrObstacle();
}

PathPoints TileMap::FindPath(Vector2 start, Vector2 end, PathFinderControls& controls) {
  if (end.x <= 0 && end.y <= 0) end = start + Vector2{1, 1};
  const float distance = Distance(start, end);
  // Charged whether or not a path is found, and without a look at the budget, which callers check
  // through HasCycleToPathFind().
  pathFindCostsThisTick_ +=
      std::max(TruncateToInt(distance), World().Tunables().GamePlay_PathFindMinCost);

  PathPoints path = controls.Search(
      *pathFinder_, {pathFinder_->NodeAt(start), pathFinder_->NodeAt(end), World().TickNumber()});
  World().Trace("Pathfinder:", start, "to", end, Round(distance, 2));
  return path;
}

bool TileMap::HasCycleToPathFind() const {
  // The search that crosses the budget still runs in full: with 50 allowed and 49 spent, one of 30
  // brings the sum to 79.
  return pathFindCostsThisTick_ < World().Tunables().GamePlay_PathFindBudgetPerTick;
}

bool TileMap::AddRobotPathStep(Vector3 waypoint) {
  TileContainer* tile = Get(waypoint);
  if (!tile) return true;
  const float step = World().Tunables().GamePlay_PathCostPerRobotPath;
  const float before = std::exchange(tile->robotPathCost_, tile->robotPathCost_ + step);
  // The same sum as in RemoveRobotPathStep(), so the two must change together.
  return std::max(0.0f, tile->robotPathCost_ - step) == before;
}

void TileMap::RemoveRobotPathStep(Vector3 waypoint) {
  if (TileContainer* tile = Get(waypoint)) {
    tile->robotPathCost_ =
        std::max(0.0f, tile->robotPathCost_ - World().Tunables().GamePlay_PathCostPerRobotPath);
  }
}

}  // namespace vorn

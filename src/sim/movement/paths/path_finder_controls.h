// What the ground costs one kind of mover. A search asks these questions thousands of times, so
// they are not virtual: a kind hides the defaults that it differs from, and its Search runs the
// path finder compiled for that kind.
#pragma once

#include <algorithm>
#include <cstdint>
#include <cstdlib>
#include <limits>
#include <optional>

#include "sim/movement/paths/path_node_heap.h"
#include "sim/movement/paths/path_points.h"
#include "sim/world/entity/tile_entity.h"
#include "sim/world/space/tile_container.h"

namespace vorn {

class PathFinder;

// From the first tile to the last, as nodes of the path finder.
struct PathRequest {
  PathNodeId start = 0;
  PathNodeId goal = 0;
  uint32_t seed = 0;  // decides between paths of equal cost
};

// A move onto a neighbouring tile.
struct PathStep {
  const TileContainer& to;
  bool diagonal;
  // The two tiles between which a diagonal step passes; of a straight one, its own two.
  const TileContainer& cornerA;
  const TileContainer& cornerB;
};

class PathFinderControls {
 public:
  static constexpr float kImpassable = std::numeric_limits<float>::max();

  virtual ~PathFinderControls() = default;
  virtual PathPoints Search(PathFinder& finder, const PathRequest& request) = 0;

  // A step costs its length, the cost of the tile that it enters, and its passing cost.
  float GetTileCost(const TileContainer&) const { return 0; }
  float GetPassingCost(const PathStep&) const { return 0; }
  float GetDistToGoal(TilePosition tile, TilePosition goal) const {
    return static_cast<float>(std::abs(tile.x - goal.x) + std::abs(tile.y - goal.y));
  }
  // True ends the path here, short of its goal.
  bool AcceptEnRouteTile(const TileContainer&, TilePosition /*goal*/) { return false; }

 protected:
  // Up to 1 for the entities on the tile that stand there at work, so that paths bend around them.
  // Each counts half its radius or, for a wide berth, all of that 1.
  static float BusyPenalty(const TileContainer& tile, const TileEntity& mover,
                           bool wideBerth = false) {
    return tile.EntitiesByBlock().empty() ? 0 : SumBusyEntities(tile, mover, wideBerth);
  }

  // To squeeze between two walls or blocking buildings costs as much as to cross the cheaper one.
  // Nothing for a step that has a free side.
  template <class CrossingCost>
  static std::optional<float> SqueezeCost(const PathStep& step, CrossingCost crossingCost) {
    // The corner is asked first: it is nearly always free, whereas every other step is diagonal.
    const TileEntity* one = StandingBarrier(step.cornerA);
    const TileEntity* other = one && step.diagonal ? StandingBarrier(step.cornerB) : nullptr;
    if (!other) return std::nullopt;
    return std::min(crossingCost(*one), crossingCost(*other));
  }
  static const TileEntity* StandingBarrier(const TileContainer& tile) {
    const TileEntity* barrier = tile.GetWallOrBlockingBuilding();
    return barrier && !barrier->IsRemoved() ? barrier : nullptr;
  }

 private:
  static float SumBusyEntities(const TileContainer& tile, const TileEntity& mover, bool wideBerth);
};

}  // namespace vorn

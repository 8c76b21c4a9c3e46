// The paths of those who stroll about a home base.
#pragma once

#include "sim/movement/paths/path_finder_controls.h"

namespace vorn {

// A troop keeps off buildings and obstacles, and off walls most of all.
class CanvasTroopPathFinderControls final : public PathFinderControls {
 public:
  explicit CanvasTroopPathFinderControls(const TileEntity& troop) : troop_(troop) {}

  PathPoints Search(PathFinder& finder, const PathRequest& request) override;

  float GetTileCost(const TileContainer& tile) const {
    return tile.GetBuildingIfBlocking() ? 0 : BusyPenalty(tile, troop_);
  }
  float GetPassingCost(const PathStep& step) const;

 private:
  const TileEntity& troop_;
};

// A villager or a drone goes round a building when that is not far.
class CritterPathFinderControls final : public PathFinderControls {
 public:
  PathPoints Search(PathFinder& finder, const PathRequest& request) override;

  float GetTileCost(const TileContainer& tile) const {
    return tile.GetBuildingIfBlocking() ? 3 : 0;
  }
};

}  // namespace vorn

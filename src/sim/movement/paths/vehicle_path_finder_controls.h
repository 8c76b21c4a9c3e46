// The paths of vehicles, which would sooner drive a long way round than through a building.
#pragma once

#include "sim/movement/paths/path_finder_controls.h"

namespace vorn {

// What the three kinds below share: they differ only in their prices.
class VehiclePathFinderControls : public PathFinderControls {
 public:
  PathPoints Search(PathFinder& finder, const PathRequest& request) override;

  float GetTileCost(const TileContainer& tile) const;
  float GetPassingCost(const PathStep& step) const;

 protected:
  struct Costs {
    float wall = 10000;
    float building = 100;
    float obstacle = 0;       // one that troops may not walk across
    float leastStraight = 0;  // of a step
    float leastDiagonal = 0;
    float edgeBias = 0;  // for each tile from the nearest edge of the map
  };

  VehiclePathFinderControls(const TileEntity& vehicle, const Costs& costs);

 private:
  float GetBuildingCost(const TileContainer& tile) const;
  float DistanceFromEdge(const TileContainer& tile) const;

  const TileEntity& vehicle_;
  Costs costs_;
  int32_t mapWidth_;
  int32_t mapHeight_;
};

// In battle: along rows and columns.
class CarPathFinderControls final : public VehiclePathFinderControls {
 public:
  explicit CarPathFinderControls(const TileEntity& vehicle);
};

// In battle: straight through walls.
class WarriorPathFinderControls final : public VehiclePathFinderControls {
 public:
  explicit WarriorPathFinderControls(const TileEntity& vehicle);
};

// Bringing a troop in: along the rim of the map and, on a home base, around obstacles too.
class EntrancePathFinderControls final : public VehiclePathFinderControls {
 public:
  EntrancePathFinderControls(const TileEntity& vehicle, bool onCanvas);
};

}  // namespace vorn

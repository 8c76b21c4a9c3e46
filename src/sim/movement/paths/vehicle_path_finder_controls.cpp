/*
 * Prices tiles and steps for vehicles. A tile costs its crowding plus a bias by distance from the
 * map's edge; a step costs the dearest thing it touches, not the sum. The subclasses supply
 * nothing but a Costs table, and the ratios between its entries shape the route.
 */
#include "sim/movement/paths/vehicle_path_finder_controls.h"

#include <algorithm>

#include "records/config/entity.h"
#include "sim/movement/paths/path_finder.h"
#include "sim/world/space/tile_map.h"

namespace vorn {

VehiclePathFinderControls::VehiclePathFinderControls(const TileEntity& vehicle, const Costs& costs)
    : vehicle_(vehicle),
      costs_(costs),
      mapWidth_(vehicle.World().Tiles().Width()),
      mapHeight_(vehicle.World().Tiles().Height()) {}

PathPoints VehiclePathFinderControls::Search(PathFinder& finder, const PathRequest& request) {
  return finder.Search(*this, request);
}

float VehiclePathFinderControls::GetTileCost(const TileContainer& tile) const {
  // Crowding is left out where a wall or building stands, since GetPassingCost already prices that
  // tile.
  const float busy = tile.GetWallOrBlockingBuilding() ? 0 : BusyPenalty(tile, vehicle_);
  return busy + DistanceFromEdge(tile) * costs_.edgeBias;
}

float VehiclePathFinderControls::GetPassingCost(const PathStep& step) const {
  // The floors apply even on open ground. For a car two straight steps cost 2 and one diagonal 15,
  // which keeps it to rows and columns.
  const float cost = std::max(costs_.leastStraight, GetBuildingCost(step.to));
  if (!step.diagonal) return cost;
  return std::max(
      {cost, GetBuildingCost(step.cornerA), GetBuildingCost(step.cornerB), costs_.leastDiagonal});
}

float VehiclePathFinderControls::GetBuildingCost(const TileContainer& tile) const {
  if (tile.GetWallSegment()) return costs_.wall;
  const TileEntity* building = tile.GetBuildingIfBlocking();
  if (building && !building->IsRemoved()) return costs_.building;
  const TileEntity* obstacle = tile.GetObstacle();
  return obstacle && !obstacle->TemplateAsBuilding()->walkableOnCanvas ? costs_.obstacle : 0;
}

// Negative in the margin.
float VehiclePathFinderControls::DistanceFromEdge(const TileContainer& tile) const {
  // On a 40x40 map tile (3, 20) gives 3; with an edge bias of 2 it costs 6 more than a tile on the
  // rim.
  return static_cast<float>(
      std::min({tile.X(), mapWidth_ - tile.X(), tile.Y(), mapHeight_ - tile.Y()}));
}

CarPathFinderControls::CarPathFinderControls(const TileEntity& vehicle)
    : VehiclePathFinderControls(vehicle, {.leastStraight = 1, .leastDiagonal = 15}) {}

// With walls at 0 a step through one costs just the floor of 1. The diagonal at 1.5 undercuts two
// straight steps, so slanting routes stay attractive.
WarriorPathFinderControls::WarriorPathFinderControls(const TileEntity& vehicle)
    : VehiclePathFinderControls(
          vehicle, {.wall = 0, .building = 1000, .leastStraight = 1, .leastDiagonal = 1.5f}) {}

EntrancePathFinderControls::EntrancePathFinderControls(const TileEntity& vehicle, bool onCanvas)
    : VehiclePathFinderControls(vehicle,
                                {.obstacle = onCanvas ? 100.0f : 0.0f,
                                 .edgeBias = vehicle.World().Tunables().Entrance_EdgeBias}) {}

}  // namespace vorn

/*
 * Prices the steps of a home base's strollers. Each Search passes itself on under its own type, so
 * that the path finder template is compiled with the costs of that kind rather than with the
 * defaults of the base.
 */
#include "sim/movement/paths/home_path_finder_controls.h"

#include "records/config/entity.h"
#include "sim/movement/paths/path_finder.h"

namespace vorn {
namespace {

constexpr float kBuildingCrossCost = 20;
constexpr float kWallCrossCost = 200;  // on top of that
constexpr float kRimShare = 0.1f;      // of the cost of a building, where it doesn't block

float GetCost(const TileEntity& entity) {
  const config::BuildingTemplate* building = entity.TemplateAsBuilding();
  if (building && building->walkableOnCanvas) return 0;
  return kBuildingCrossCost + (entity.IsWall() ? kWallCrossCost : 0);
}

}  // namespace

PathPoints CanvasTroopPathFinderControls::Search(PathFinder& finder, const PathRequest& request) {
  return finder.Search(*this, request);
}

// The first case that applies sets the whole price, so the order matters. Entering a wall costs 20
// + 200 = 220, squeezing between a wall and an ordinary building min(220, 20) = 20, and a building
// that doesn't block 0.1 * 20 = 2.
float CanvasTroopPathFinderControls::GetPassingCost(const PathStep& step) const {
  if (const TileEntity* barrier = StandingBarrier(step.to)) return GetCost(*barrier);
  if (const std::optional<float> squeeze = SqueezeCost(step, GetCost)) return *squeeze;
  if (const TileEntity* obstacle = step.to.GetObstacle()) return GetCost(*obstacle);
  const TileEntity* building = step.to.GetBuilding();
  return building ? kRimShare * GetCost(*building) : 0;
}

PathPoints CritterPathFinderControls::Search(PathFinder& finder, const PathRequest& request) {
  return finder.Search(*this, request);
}

}  // namespace vorn

#include "sim/home/editor/auto_multi_selector.h"

#include "foundation/collections/lists.h"
#include "sim/home/editor/building_selection.h"
#include "sim/world/entity/entity_position.h"
#include "sim/world/space/tile_map.h"

namespace vorn {
namespace {

TileEntity* GetWall(const TileMap& map, TilePosition place) {
  const TileContainer* tile = map.GetBounded(place.x, place.y);
  TileEntity* building = tile ? tile->GetBuilding() : nullptr;
  return building && building->IsWall() ? building : nullptr;
}

// Also between two large walls, which are joined across a gap.
bool IsOnWall(const TileMap& map, TilePosition place) {
  const TileContainer* tile = map.GetBounded(place.x, place.y);
  return tile && tile->GetWallSegment();
}

// Moves `place` on to the next wall in that direction. Null if none is joined there.
TileEntity* GoToNextWall(const TileMap& map, TilePosition& place, TilePosition step) {
  const TileEntity* from = GetWall(map, place);
  for (place = place + step; IsOnWall(map, place); place = place + step) {
    TileEntity* wall = GetWall(map, place);
    if (wall && wall != from) return wall;
    if (!wall && !GetWall(map, place - step)) return nullptr;  // no gap is that wide
  }
  return nullptr;
}

// `place` is the first tile of the wall in the direction of `step`.
bool HasSideWall(const TileMap& map, TilePosition place, TilePosition step) {
  const TileEntity* wall = GetWall(map, place);
  for (; GetWall(map, place) == wall; place = place + step) {
    TilePosition left = place, right = place;
    if (GoToNextWall(map, left, {-step.y, -step.x}) || GoToNextWall(map, right, {step.y, step.x})) {
      return true;
    }
  }
  return false;
}

// A straight run stops before a corner or a junction.
void FollowWalls(const BuildingSelection& selection, TilePosition step,
                 std::vector<TileEntity*>& found) {
  const TileEntity& anchor = *selection.Selections().front();
  const TileMap& map = anchor.World().Tiles();
  bool lastHadSideWall = true;
  TilePosition place = anchor.Position().Tile();
  while (TileEntity* wall = GoToNextWall(map, place, step)) {
    if (selection.IsSelected(wall) || Contains(found, wall)) {
      lastHadSideWall = true;
      continue;
    }
    const bool hasSideWall = HasSideWall(map, place, step);
    if (hasSideWall && !lastHadSideWall) return;
    found.push_back(wall);
    lastHadSideWall = hasSideWall;
  }
}

}  // namespace

std::vector<TileEntity*> AutoMultiSelector::Next(const BuildingSelection& selection) {
  std::vector<TileEntity*> found;
  if (selection.Selections().empty() || !selection.Selections().front()->IsWall()) return found;
  for (const TilePosition step : {TilePosition{1, 0}, {-1, 0}, {0, 1}, {0, -1}}) {
    FollowWalls(selection, step, found);
  }
  return found;
}

}  // namespace vorn

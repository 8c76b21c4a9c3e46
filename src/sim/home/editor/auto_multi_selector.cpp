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

// A straight run stops before a corner or a junction. A wall wider than a tile is its own side
// wall, so a run of those goes on.
void FollowWalls(const BuildingSelection& selection, TilePosition step,
                 std::vector<TileEntity*>& found) {
  const TileEntity& anchor = *selection.Selections().front();
  const TileMap& map = anchor.World().Tiles();
  const TilePosition across{step.y, step.x};
  bool lastHadSideWall = true;
  for (TilePosition place = anchor.Position().Tile() + step; IsOnWall(map, place);
       place = place + step) {
    TileEntity* wall = GetWall(map, place);
    if (!wall || selection.IsSelected(wall) || Contains(found, wall)) {
      lastHadSideWall = true;
      continue;
    }
    const bool hasSideWall = GetWall(map, place + across) || GetWall(map, place - across);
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

/*
 * Decides whether the attacker may deploy on a tile, by one of three rules that the tunables
 * choose anew at each question. Two are worked out on the spot, from the map's size or from the
 * tile itself. The third reads a grid that Regenerate() fills in one pass from the buildings alive
 * at that moment, so an answer is only as fresh as the last pass. Under that rule no tile is open
 * until the first pass has run.
 */
#include "sim/battle/deployability_map.h"

#include <algorithm>

#include "sim/battle/setups/world_setup.h"
#include "sim/home/edit_mode.h"
#include "sim/world/entity/entity_owner.h"
#include "sim/world/entity/entity_position.h"
#include "sim/world/entity/entity_status.h"
#include "sim/world/space/tile_map.h"
#include "sim/world/world_entities.h"

namespace vorn {

void DeployabilityMap::InitialEntitiesPopulated() {
  if (!UsesGrid()) return;
  Regenerate();
  if (EntityOwner* defender = World().DefensiveOwner()) {
    onDefenderRemoved_ = defender->ownedEntityRemoved.Subscribe([this](auto&) { Regenerate(); });
  }
  if (auto* editor = World().FindComponent<EditMode>()) {
    onMovingChanged_ = editor->movingChanged.Subscribe([this] { Regenerate(); });
  }
}

bool DeployabilityMap::CanDeployAt(int32_t x, int32_t y) const {
  // This tunable wins if Deploy_DeployAnywhere is set as well.
  if (World().Tunables().Deploy_EdgesOnly) return IsInEdgeBands(x, y);
  if (UsesGrid()) return InGrid(x, y) && squares_[Index(x, y)];
  const TileContainer* tile = World().Tiles().Get(x, y);
  return tile && !tile->GetWallSegment();
}

bool DeployabilityMap::UsesGrid() const {
  return !World().Tunables().Deploy_EdgesOnly && !World().Tunables().Deploy_DeployAnywhere;
}

// The coordinates are 64 bits wide so that no sum or negation here can overflow, whatever tile is
// asked for. With a width of 40 and a Deploy_EdgeWidth of 3, the right band takes x from 40 to 43.
bool DeployabilityMap::IsInEdgeBands(int64_t x, int64_t y) const {
  const GameFeatures& rules = World().Tunables();
  const int64_t width = World().Setup().width;
  const int64_t height = World().Setup().height;
  const bool inLowerBand = y < 0 && -y <= rules.Deploy_EdgeWidth &&
                           x >= height - rules.Deploy_EdgeLength &&
                           x <= height + 2 * TileMap::kMargin;
  const bool inRightBand =
      x >= width && x - width <= rules.Deploy_EdgeWidth && y >= 0 && y <= rules.Deploy_EdgeLength;
  // Cuts off the attack's corner diagonally: with a width of 40 and a Deploy_EdgeCornerDist of 5,
  // tile (38, 2) gives 2 + 40 - 38 = 4 and is in.
  return inLowerBand || inRightBand || y + width - x < rules.Deploy_EdgeCornerDist;
}

// ---- The grid. The attack comes from the corner of high x and low y, and the rows run across its
// way: the further ahead, the lower their number ----

void DeployabilityMap::Regenerate() {
  if (!UsesGrid()) return;
  width_ = World().Setup().width + 2 * TileMap::kMargin;
  height_ = World().Setup().height + 2 * TileMap::kMargin;
  // Old values survive the resize, but the loops write each square before another one reads it.
  squares_.resize(static_cast<size_t>(width_ * height_));

  // With the foremost building in row 42 and a Deploy_BackDepth of 4, this is 38, and only rows
  // from 39 up can be open.
  const int64_t lastRow = FindLowestOccupiedRow() - World().Tunables().Deploy_BackDepth;
  // A square depends on those between it and that corner, so they come first.
  for (int32_t y = 0; y < height_; ++y) {
    for (int32_t x = width_ - 1; x >= 0; --x) {
      squares_[Index(x, y)] = Row(x, y) > lastRow && CanBeReached(x, y) &&
                              !HasBuildingAround(x, y) && IsWithinDepth(x, y);
    }
  }
}

// That of the first building which the attack meets.
int64_t DeployabilityMap::FindLowestOccupiedRow() const {
  // Squares of the grid have rows from 1 up, so without a building this shuts none of them out.
  int64_t row = 0;
  for (const TileEntity* entity : World().Entities().All()) {
    if (!entity->TemplateAsBuilding() || !entity->Status().Alive()) continue;
    const TilePosition tile = entity->Position().Tile();
    // A building's foremost tile has its highest x and lowest y. At (10, 20), three tiles wide and
    // with a height_ of 50, that is 12 + 30 = 42.
    row = std::max(row, Row(int64_t{tile.x} + entity->Position().TileWidth() - 1, tile.y));
  }
  return row;
}

// The diagonal step alone isn't enough: one of the two squares beside it must be clear too, so
// that nobody slips between two blocked corners. What lies outside the grid counts as clear, which
// gives the search its start.
bool DeployabilityMap::CanBeReached(int32_t x, int32_t y) const {
  return IsClear(x + 1, y - 1) && (IsClear(x, y - 1) || IsClear(x + 1, y));
}

bool DeployabilityMap::HasBuildingAround(int32_t x, int32_t y) const {
  const auto isFree = [](const TileContainer& tile) {
    // A building that can't be targeted keeps nobody away.
    return !tile.GetBuilding() || !tile.GetBuilding()->Targetable();
  };
  return !World().Tiles().ForEachTileContainerInArea({x - 1, y - 1, x + 1, y + 1}, isFree);
}

// Whether the way to it leads between buildings for no more than a few squares.
bool DeployabilityMap::IsWithinDepth(int32_t x, int32_t y) const {
  // Walks diagonally towards the attack's corner until a square is open on both sides or off the
  // grid. With a Deploy_Depth of 3, four narrow squares in a row make it fail.
  for (int32_t depth = 0; depth <= World().Tunables().Deploy_Depth; ++depth) {
    ++x;
    --y;
    const bool isNarrow =
        InGrid(x, y) && IsClear(x, y) && !(IsClear(x + 1, y + 1) && IsClear(x - 1, y - 1));
    if (!isNarrow) return true;
  }
  return false;
}

}  // namespace vorn

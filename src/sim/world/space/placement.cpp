#include "sim/world/space/placement.h"

#include <algorithm>
#include <cstdlib>

#include "records/config/entity.h"
#include "sim/world/space/tile_map.h"

namespace vorn {
namespace {

// Of the free places `radius` tiles from `around`: the first in its row or column, else the last.
std::optional<TilePosition> FindOnRing(const TileWorld& world, TilePosition around, int32_t radius,
                                       TileSize size) {
  std::optional<TilePosition> found;
  for (int32_t dx = -radius; dx <= radius; ++dx) {
    const int32_t stride = std::abs(dx) == radius ? 1 : 2 * radius;
    for (int32_t dy = -radius; dy <= radius; dy += stride) {
      const TilePosition place = around + TilePosition{dx, dy};
      if (!CanPlaceBuildingAt(world, place, size)) continue;
      if (dx == 0 || dy == 0) return place;
      found = place;
    }
  }
  return found;
}

// The next building on that side, if it is of the line; else null.
const TileEntity* FindNeighbour(const TileEntity& anchor, TilePosition side,
                                const config::BuildingUpgradePath* line) {
  const int32_t width = std::clamp(anchor.Position().TileWidth(), 0, TileMap::kMaxSide);
  const int32_t height = std::clamp(anchor.Position().TileHeight(), 0, TileMap::kMaxSide);
  const TileMap& map = anchor.World().Tiles();
  TilePosition place = anchor.Position().Tile() + TilePosition{side.x * width, side.y * height};
  const TileContainer* tile = map.GetBounded(place.x, place.y);
  if (tile && !tile->GetBuilding() && tile->GetWallSegment()) {  // large ones join across a gap
    place = place + side;
    tile = map.GetBounded(place.x, place.y);
  }
  const TileEntity* found = tile ? tile->GetBuilding() : nullptr;
  return found && found->TemplateAsBuilding()->buildingUpgradePath() == line ? found : nullptr;
}

// Of the row that goes on from there to that side, the last one; null if that is a corner.
const TileEntity* FindFreeEnd(const TileEntity& start, TilePosition side,
                              const config::BuildingUpgradePath* line) {
  const TileEntity* end = &start;
  while (const TileEntity* next = FindNeighbour(*end, side, line)) end = next;
  const TilePosition across{side.y, side.x};
  const bool isCorner = end != &start && (FindNeighbour(*end, across, line) ||
                                          FindNeighbour(*end, TilePosition{} - across, line));
  return isCorner ? nullptr : end;
}

// The free place across the anchor from a neighbour of its own line, and as far from it; or, where
// the row has met another, at the end of that. The newest neighbour counts: where a row meets older
// ones, it goes on in its own direction.
std::optional<TilePosition> ExtendRow(const TileWorld& world,
                                      const config::BuildingTemplate& building,
                                      const TileEntity& anchor) {
  const config::BuildingUpgradePath* line = building.buildingUpgradePath();
  const config::BuildingTemplate* present = anchor.TemplateAsBuilding();
  if (!present || present->buildingUpgradePath() != line) return std::nullopt;
  const TilePosition corner = anchor.Position().Tile();
  std::optional<TilePosition> found;
  uint32_t newest = 0;
  for (const TilePosition side : {TilePosition{0, 1}, {1, 0}, {0, -1}, {-1, 0}}) {
    const TileEntity* neighbour = FindNeighbour(anchor, side, line);
    if (!neighbour || (found && neighbour->Uid() <= newest)) continue;
    const TileEntity* end = FindFreeEnd(anchor, TilePosition{} - side, line);
    if (!end) continue;
    const TilePosition apart = neighbour->Position().Tile() - corner;
    const TilePosition place = end->Position().Tile() -
                               (side.x == 0 ? TilePosition{0, apart.y} : TilePosition{apart.x, 0});
    if (!CanPlaceBuildingAt(world, place, GetSize(building))) continue;
    found = place;
    newest = neighbour->Uid();
  }
  return found;
}

}  // namespace

TileSize GetSize(const config::EntityTemplate& entity) {
  const auto* building = veskel::As<config::BuildingTemplate>(&entity);
  return building ? TileSize{building->width, building->height} : TileSize{};
}

bool CanPlaceBuildingAt(const TileWorld& world, TilePosition topLeft, TileSize size) {
  if (size.height <= 0) return true;
  for (int32_t dx = 0; dx < size.width; ++dx) {
    for (int32_t dy = 0; dy < size.height; ++dy) {
      const TileContainer* tile = world.Tiles().GetBounded(topLeft.x + dx, topLeft.y + dy);
      if (!tile || tile->HasPlacedBuilding()) return false;
    }
  }
  return true;
}

std::optional<TilePosition> FindFreeSpaceToFit(const TileWorld& world, TilePosition around,
                                               TileSize size) {
  around = TilePosition::Truncated(around.ToVector3());  // safe to add to
  const int32_t longestSide = std::max(world.Tiles().Width(), world.Tiles().Height());
  for (int32_t radius = 0; radius < 2 * longestSide; ++radius) {
    if (const auto place = FindOnRing(world, around, radius, size)) return place;
  }
  return std::nullopt;
}

std::optional<TilePosition> FindFreeSpaceToFit(const TileWorld& world, Vector3 around,
                                               const config::EntityTemplate& entity) {
  return FindFreeSpaceToFit(world, TilePosition::Truncated(around), GetSize(entity));
}

bool MoveToNearestFreePlace(TileEntity& building) {
  const std::optional<TilePosition> place = FindFreeSpaceToFit(
      building.World(), building.Position().Tile(), GetSize(building.Template()));
  if (place) building.Position().SetTopLeftPosition(place->ToVector3());
  return place.has_value();
}

std::optional<TilePosition> FindPlacementNearEntity(const TileWorld& world,
                                                    const config::BuildingTemplate& building,
                                                    const TileEntity* anchor) {
  if (!anchor) return FindFreeSpaceToFit(world, Vector3{}, building);
  if (const auto place = ExtendRow(world, building, *anchor)) return place;
  // From its corner, not its middle: so it is in line with a large one too.
  return FindFreeSpaceToFit(world, anchor->Position().Tile(), GetSize(building));
}

}  // namespace vorn

// Where a building can be put. A place is the tile of its top-left corner; units are never in the
// way.
#pragma once

#include <cstdint>
#include <optional>

#include "records/forward.h"
#include "sim/world/space/tile_position.h"

namespace vorn {

class TileEntity;
class TileWorld;

struct TileSize {
  int32_t width = 1;
  int32_t height = 1;
};

// A building's footprint; one tile for anything else.
TileSize GetSize(const config::EntityTemplate& entity);

bool CanPlaceBuildingAt(const TileWorld& world, TilePosition topLeft, TileSize size);

// The free place nearest to `around`, by preference in its row or column.
std::optional<TilePosition> FindFreeSpaceToFit(const TileWorld& world, TilePosition around,
                                               TileSize size);
std::optional<TilePosition> FindFreeSpaceToFit(const TileWorld& world, Vector3 around,
                                               const config::EntityTemplate& entity);

// Moves a building that has given up its tiles there. False, and it stays, when there is none.
bool MoveToNearestFreePlace(TileEntity& building);

// For one more like `anchor`, which may be null: where it extends their row, or else near by.
std::optional<TilePosition> FindPlacementNearEntity(const TileWorld& world,
                                                    const config::BuildingTemplate& building,
                                                    const TileEntity* anchor);

}  // namespace vorn

// Where a building is proposed that was just chosen in the shop, or among those put aside.
#pragma once

#include <optional>

#include "records/forward.h"
#include "sim/world/space/tile_position.h"

namespace vorn {

class TileEntity;
class TileWorld;
class WorldView;

// As near to `middle`, which the player looks at, as it fits. He takes a few tiles more for a free
// one all around, and the more the wider it is for a place where nothing covers it. None if there
// is no room at all.
std::optional<TilePosition> FindPlaceInView(const TileWorld& world, Vector3 middle,
                                            const config::BuildingTemplate& building);

// On a full base the nearest place may be far off, or under the buttons at the edge.
void BringIntoView(const WorldView& view, const TileEntity& building);

}  // namespace vorn

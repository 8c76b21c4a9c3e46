// Which building of the home base a touch means. Points are on the ground [tiles].
#pragma once

#include <vector>

#include "foundation/math/vector2.h"
#include "foundation/math/vector3.h"
#include "sim/world/space/tile_area.h"

namespace vorn {

class TileEntity;
class WorldEditor;

// A floating one before that on which it lies. `flexSelect`: for a finger, which may be on the roof
// and so behind the footprint. Null for none, or one that the player may not pick now.
TileEntity* GetBuildingAtTile(WorldEditor& editor, Vector3 point, bool flexSelect);

// At a pixel of the screen. An arrow that points to a building stands for it.
TileEntity* GetBuildingAtPixel(WorldEditor& editor, Vector2 pixel);

// The tiles that the rectangle between two corners touches.
TileArea AreaBetween(Vector3 a, Vector3 b);
// Column by column, each once.
std::vector<TileEntity*> GetMovableBuildingsIn(WorldEditor& editor, const TileArea& area);

}  // namespace vorn

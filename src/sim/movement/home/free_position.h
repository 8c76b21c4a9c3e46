// Where a troop at peace may stand: away from the rim, and on nothing that it can't walk across.
#pragma once

#include "foundation/math/vector2.h"

namespace vorn {

class TileWorld;

// The free position nearest to a random point of the square. [tiles]
Vector2 FreePositionInSquare(TileWorld& world, Vector2 corner, float side);

// For one who appears out of nowhere.
Vector2 FreePositionOnBase(TileWorld& world);

}  // namespace vorn

// What a troop of the attacker would do if it were deployed at a point [tiles], for a screen to
// show. A throw-away troop tries it out in the live world, and the battle goes on as without it.
//
// Only between ticks. The world keeps some 4 KB for each call, so don't ask every frame. Before the
// first tick there is no answer: the troop would shift the ids that a recording lists.
#pragma once

#include <vector>

#include "foundation/math/vector2.h"
#include "records/forward.h"

namespace vorn {

class TileEntity;
class TileWorld;

// From where its shuttle lands, a point for every `resolution` tiles. Empty if it doesn't drive in.
std::vector<Vector2> PreviewEntrancePath(TileWorld& world, const config::TroopTemplate& troop,
                                         Vector2 point, float resolution);
// What it would go for first; null for nothing.
TileEntity* PreviewFirstTarget(TileWorld& world, const config::TroopTemplate& troop, Vector2 point);

}  // namespace vorn

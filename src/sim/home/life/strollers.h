// Which of a player's troops stroll about his base, at home and when it is visited.
#pragma once

#include <vector>

#include "foundation/math/vector2.h"
#include "records/forward.h"
#include "sim/world/tile_world_component.h"

namespace vorn {

class CanvasTroopNav;
class PlayerTroops;

// As many of the candidates as the device can show, one of each identity, each on a free place.
// Those who guard outposts come first, the others by chance.
std::vector<CanvasTroopNav*> SpawnStrollers(TileWorld& world, const PlayerTroops& troops,
                                            std::vector<const config::TroopTemplate*> candidates);

// With a weak id, which no building has. Null for a troop that doesn't stroll.
CanvasTroopNav* SpawnStroller(TileWorld& world, const config::TroopTemplate& troop, Vector2 place);

// Peoples a visited base with its owner's troops of both factions, and leaves them to themselves.
class VisitModeTroopController : public TileWorldComponent {
 public:
  void InitialEntitiesPopulated() override;
};

}  // namespace vorn

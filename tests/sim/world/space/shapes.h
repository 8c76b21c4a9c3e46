// Entities that do nothing but take up room, for tests of the grid.
#pragma once

#include <string_view>

#include "sim/support/test_world.h"
#include "sim/world/entity/entity_status.h"
#include "sim/world/space/tile_map.h"

namespace vorn {

// "pawn" and "kite" are troops of radius 0.5 that stand still, the kite 2 tiles up. "fence" is a
// wall of one tile, "post" a threat of one tile, "box-N" a building of N by N, "rock" an obstacle.
inline constexpr std::string_view kShapes = R"(
  entityCommonTemplates { id: "round" physicalRadius: 0.5 }
  troopIdentities { id: "pawn" entityCommon_id: "round" }
  troopIdentities { id: "kite" entityCommon_id: "round" flightHeight: 2 }
  troopUpgradePaths { id: "pawn" troopIdentity_id: "pawn" speed: 0 }
  troopUpgradePaths { id: "kite" troopIdentity_id: "kite" speed: 0 }
  troops { id: "pawn" troopUpgradePath_id: "pawn" base_entity { hp: 100 } }
  troops { id: "kite" troopUpgradePath_id: "kite" base_entity { hp: 100 } }

  entityCommonTemplates { id: "fence" tags: "wall" physicalRadius: 0.5 }
  entityCommonTemplates { id: "trap" tags: "mine" physicalRadius: 0.5 }
  buildingUpgradePaths { id: "fence" entityCommon_id: "fence" maximumPerCastleLevel: [0, 1, 2, 3] }
  buildingUpgradePaths { id: "trap" entityCommon_id: "trap" }
  buildingUpgradePaths { id: "box" entityCommon_id: "round" }
  buildings { id: "fence" buildingUpgradePath_id: "fence" width: 1 height: 1 base_entity { hp: 500 } }
  buildings { id: "trap" buildingUpgradePath_id: "trap" width: 1 height: 1 base_entity { hp: 1 } }
  buildings {
    id: "post" buildingUpgradePath_id: "box" width: 1 height: 1 defensiveValue: 1
    base_entity { hp: 100 }
  }
  buildings { id: "box-1" buildingUpgradePath_id: "box" width: 1 height: 1 base_entity { hp: 100 } }
  buildings { id: "box-2" buildingUpgradePath_id: "box" width: 2 height: 2 base_entity { hp: 100 } }
  buildings { id: "box-3" buildingUpgradePath_id: "box" width: 3 height: 3 base_entity { hp: 100 } }
  buildings { id: "rock" type: BuildingType_Obstacle width: 1 height: 1 base_entity { hp: 100 } }
)";

// On 20 by 20 tiles with no corner cut off.
class ShapesWorld : public TestWorld {
 public:
  explicit ShapesWorld(std::string_view moreConfig = {})
      : TestWorld(std::string(kShapes).append(moreConfig)) {
    WorldSetup& setup = Setup();
    setup.width = setup.height = 20;
    setup.cutTopLeft = setup.cutTopRight = setup.cutBottomLeft = setup.cutBottomRight = 0;
  }

  TileMap& Tiles() { return World().Tiles(); }
  TileContainer& Tile(int x, int y) { return *Tiles().Get(x, y); }
};

}  // namespace vorn

#include "screens/home/edit/place_in_view.h"

#include <gtest/gtest.h>

#include "config/game_data.h"
#include "records/config/entity.h"
#include "session/session.h"
#include "sim/world/space/tile_map.h"
#include "sim/world/tile_world.h"
#include "view/support/world_scene.h"

namespace vorn {
namespace {

// The castle stands in the middle of the screen, and some of the nearest free places are behind it.
TEST(PlaceInView, NothingIsProposedBehindTheCastle) {
  WorldScene scene;
  scene.ShowHome();
  const TileEntity* castle = WorldScene::FindEntity("castle");
  const TileMap& map = castle->World().Tiles();
  for (const char* id : {"space-bridge-1", "workshop-1", "armoury-1", "mortar-1", "drone-pad-1"}) {
    const config::BuildingTemplate& building = *Data().GetBuildingById(id);
    const auto place = FindPlaceInView(castle->World(), castle->CenterPosition(), building);
    ASSERT_TRUE(place) << id;
    const TilePosition middle = *place + TilePosition{building.width / 2, building.height / 2};
    for (int32_t steps = 1; steps < 5; ++steps) {
      const TileContainer* before = map.GetBounded(middle.x + steps, middle.y - steps);
      EXPECT_TRUE(!before || before->GetBuilding() != castle) << id;
    }
    WorldScene::AddEntity(&building, place->ToVector2());
  }
}

}  // namespace
}  // namespace vorn

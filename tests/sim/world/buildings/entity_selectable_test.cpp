/*
 * Drags a building about and checks which tiles it holds, where it is drawn and where it ends up.
 * Drag places one building at (20, 20) and starts moving it at once, so the tests begin in
 * mid-drag and finish or cancel it themselves. The vector given to UpdateMoving is the whole shift
 * from the starting place, not a further step.
 */
#include "sim/world/buildings/entity_selectable.h"

#include <gtest/gtest.h>

#include "sim/support/test_world.h"
#include "sim/world/space/tile_map.h"

namespace vorn {
namespace {

struct Drag : TestWorld {
  // Members are initialised before this body runs, so the building is already placed when the drag
  // starts.
  Drag() { drag.StartMoving(); }
  TileEntity* BuildingAt(int32_t x, int32_t y) { return World().Tiles().Get(x, y)->GetBuilding(); }

  TileEntity& building = AddBuilding("dynamo-1", {20, 20});
  EntitySelectable& drag = *building.Selectable();
};

TEST(EntitySelectable, ADraggedBuildingHoldsOnlyFreeTiles) {
  Drag base;
  TileEntity& other = base.AddBuilding("dynamo-1", {24, 20});
  base.drag.UpdateMoving({1, 0, 0});
  EXPECT_TRUE(base.drag.IsValid());
  EXPECT_EQ(base.BuildingAt(22, 20), &base.building);

  // The building would cover columns 23 and 24, of which 24 is taken. It then holds no tile at
  // all, not even the free column 23.
  base.drag.UpdateMoving({3, 0, 0});
  EXPECT_FALSE(base.drag.IsValid());
  EXPECT_EQ(base.BuildingAt(23, 20), nullptr);
  EXPECT_EQ(base.BuildingAt(24, 20), &other);

  // Counted from the start at 20, this gives columns 26 and 27, just past the other building.
  base.drag.UpdateMoving({6, 0, 0});
  EXPECT_EQ(base.BuildingAt(26, 20), &base.building);
  base.drag.CancelMoving();
  EXPECT_EQ(base.BuildingAt(26, 20), nullptr);
  EXPECT_EQ(base.BuildingAt(20, 20), &base.building);
}

TEST(EntitySelectable, ItStaysNearTheMap) {
  Drag base;
  // From the centre (21, 21) this asks for y = -7.25, but the building is held back at -5.75. That
  // is still off the map, so the place is not valid.
  base.drag.UpdateMoving({100.25f, -28.25f, 0});
  const auto width = static_cast<float>(base.World().Tiles().Width());
  EXPECT_EQ(base.building.CenterPosition(), (Vector3{width + 5.25f, -5.75f, 0}));
  EXPECT_FALSE(base.drag.IsValid());
}

TEST(EntitySelectable, ItFloatsAfterAWhileAndIsSetDownAtTheEnd) {
  Drag base;
  base.drag.UpdateMoving({2, 0, 0});
  base.Tick(8);
  EXPECT_EQ(base.building.CenterPosition().z, 0);
  base.Tick();
  EXPECT_EQ(base.building.CenterPosition().z, 0.4f);

  Vector3 cameFrom;
  const Subscription watching =
      base.drag.finishedMoving.Subscribe([&](auto&, Vector3 before) { cameFrom = before; });
  base.drag.FinishMoving();
  base.Tick(20);
  // The event passes the centre from before the drag, so a listener can tell where the building
  // came from.
  EXPECT_EQ(cameFrom, (Vector3{21, 21, 0}));
  EXPECT_EQ(base.building.CenterPosition(), (Vector3{23, 21, 0}));
}

}  // namespace
}  // namespace vorn

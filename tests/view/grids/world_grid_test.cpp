/*
 * Checks the colours that the grid paints under and around a held building, and how they fade.
 * Hold() lifts a building through the editor, and Row() turns a strip of slots into text to
 * compare with a drawing. Editor() and Grid() are looked up on each call, so after a second
 * ShowHome() they lead to the new home.
 */
#include "view/grids/world_grid.h"

#include <gtest/gtest.h>

#include "sim/home/editor/world_editor.h"
#include "sim/home/home_base.h"
#include "sim/world/entity/entity_position.h"
#include "view/support/world_scene.h"

namespace vorn {
namespace {

class WorldGridTest : public testing::Test {
 protected:
  WorldGridTest() { scene.ShowHome(); }

  static WorldEditor& Editor() { return *WorldScene::World().FindComponent<WorldEditor>(); }
  static WorldGrid& Grid() { return *WorldScene::View().grid; }
  static bool LinesShow() { return Grid().Object().FindChild("lines")->IsActive(); }

  // Picks a building up and holds its corner over that tile.
  void Hold(std::string_view id, TilePosition tile) {
    // The id must match a building in the home. The drag starts on the building's own tile, so its
    // corner lands exactly on `tile`, without an offset.
    TileEntity* building = WorldScene::FindEntity(id);
    Editor().StartEditMode();
    Editor().Selection().Select(building);
    Editor().Mover().StartMoving(building->Position().Tile().ToVector3());
    Editor().Mover().UpdateMoving(tile.ToVector3());
    scene.RunFrames();
  }

  // So many tiles towards +x: "#" valid, "X" invalid and on top, "x" invalid, "S" to swap with,
  // "1" and "2" the rings, "-" a ring on a building, "o" a large wall.
  static std::string Row(TilePosition first, int32_t length) {
    std::string row;
    for (int32_t x = first.x; x < first.x + length; ++x) {
      const WorldGrid::Slot* slot = Grid().FindSlot({x, first.y});
      // The first match below wins: full blue means a ring whatever red and green are, and `onTop`
      // only tells apart what is left. A tile without a slot reads as empty through the default
      // Color.
      const auto [r, g, b, a] = slot ? slot->color : Color();
      row += a == 0        ? '.'
             : b == 1      ? (a > 0.2f ? '1' : '2')
             : g == 1      ? (r == 1 ? 'S' : '#')
             : r < 1       ? '-'
             : g > 0.4f    ? 'o'
             : slot->onTop ? 'X'
                           : 'x';
    }
    return row;
  }

  WorldScene scene;
};

TEST_F(WorldGridTest, TellsWhereAHeldBuildingCanStand) {
  Hold("gold-mine", {36, 25});
  // The mine is 3 tiles wide: x = 33 is empty, 34 and 35 are rings, 36 to 38 the mine, 39 and 40
  // rings again.
  EXPECT_EQ(Row({33, 26}, 9), ".21###12.");
  EXPECT_EQ(Row({33, 24}, 9), ".2111112.");
  EXPECT_EQ(Row({33, 23}, 9), ".2222222.");

  Editor().Mover().UpdateMoving({18, 20, 0});  // the castle begins at 20
  scene.RunFrames();
  // Held over 18 to 20, it overlaps the castle in column 20 only, and the rings at 21 and 22 lie
  // on the castle.
  EXPECT_EQ(Row({15, 21}, 9), ".21##X--.");
  EXPECT_EQ(Row({33, 26}, 9), ".........");

  Editor().Mover().UpdateMoving({42, 25, 0});
  scene.RunFrames();
  EXPECT_EQ(Row({39, 26}, 9), ".21##x...");

  Editor().Mover().UpdateMoving({27, 24, 0});  // on the smelter
  scene.RunFrames();
  EXPECT_EQ(Row({24, 25}, 9), "...SSS...");
}

TEST_F(WorldGridTest, AHeldWallShowsWhereTheOthersJoin) {
  scene.RunSeconds(0.2f);  // they join in a tick
  Hold("wall", {30, 38});
  EXPECT_EQ(Row({19, 30}, 9), "oooooooo.");
}

TEST_F(WorldGridTest, AllFadesAndIsGoneAfterTheEdit) {
  // Compared at the end, so that slots left over after the fade would show.
  const size_t objects = Grid().Object().Children().size();
  EXPECT_FALSE(LinesShow());
  Hold("gold-mine", {36, 25});
  scene.RunSeconds(1);
  EXPECT_TRUE(LinesShow());
  EXPECT_NEAR(Grid().FindSlot({36, 25})->sprite->tint.a, 0.5f, 0.01f);

  Editor().Mover().StopMoving();
  Editor().CancelEditMode();
  scene.RunFrames(2);
  EXPECT_TRUE(LinesShow());
  EXPECT_TRUE(Grid().FindSlot({36, 25}));
  scene.RunSeconds(1.1f);
  EXPECT_FALSE(LinesShow());
  EXPECT_EQ(Grid().Object().Children().size(), objects);
}

TEST_F(WorldGridTest, WhileSeveralAreBeingSelectedOnlyTheToolPaints) {
  Hold("gold-mine", {36, 25});
  Editor().Mover().StopMoving();
  Editor().SetMultiSelectMode(true);
  scene.RunFrames();
  EXPECT_EQ(Row({33, 26}, 9), ".........");
  // Both corners are inclusive: x from 2 to 4 is painted, and so is y = 31.
  Grid().SetGridColor({2, 30, 4, 31}, {0, 1, 0, 1});
  scene.RunFrames();
  EXPECT_EQ(Row({1, 31}, 5), ".###.");
}

TEST_F(WorldGridTest, FollowsTheEditorOfALaterHome) {
  Hold("gold-mine", {36, 25});
  WorldPreview::BuildHomeLike("small");
  scene.ShowHome();
  EXPECT_FALSE(LinesShow());
  EXPECT_FALSE(Grid().FindSlot({36, 25}));
  Hold("gold-mine", {36, 10});
  EXPECT_EQ(Row({33, 11}, 9), ".21###12.");
}

}  // namespace
}  // namespace vorn

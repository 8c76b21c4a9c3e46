/*
 * Checks the holes that building baseplates make in the ground mesh, by counting triangles and by
 * looking for the index of a tile's own first vertex. One plate is added for a mine, and the mesh
 * is looked at again after the mine is lifted, put down, stripped of its plate and left without a
 * world. Frames have to run between a change and the count, which the triangles helper sees to.
 */
#include "view/surroundings/canvas_hole_poker.h"

#include <gtest/gtest.h>

#include "sim/home/home_base.h"
#include "sim/world/buildings/entity_selectable.h"
#include "sim/world/entity/entity_position.h"
#include "view/support/world_scene.h"

namespace vorn {
namespace {

TEST(CanvasHolePoker, LetsABaseplateIntoTheGroundWhereverItsBuildingIsPutDown) {
  WorldScene scene;
  scene.ShowHome();
  SceneObject& scenery = scene.Make(R"(<object position="20 -1 20"><CanvasHolePoker/>
      <model id="ground"><plane size="40" cells="40"/></model></object>)");
  CanvasHolePoker& poker = *scenery.Get<CanvasHolePoker>();
  const auto ground = [&]() -> const Mesh& { return *scenery.GetInChildren<MeshRenderer>()->mesh; };
  const auto triangles = [&] { return scene.RunFrames(), ground().indices.size() / 3; };
  // Whether one of the ground's own is on that tile.
  const auto isWhole = [&](uint32_t x, uint32_t y) {
    // Tiles have four vertices apiece in row order, so tile 14, 20 begins at (20 * 40 + 14) * 4 =
    // 3256.
    return std::ranges::count(ground().indices, (y * 40 + x) * 4) > 0;
  };

  TileEntity& mine = *WorldScene::FindEntity("gold-mine");  // 3 by 3 from 14, 20
  SceneObject& plate = scene.Make(R"(<model position="15.5 2 21.5"><plane size="2.5"/></model>)");
  poker.AddBaseplate(plate, plate.Get<MeshRenderer>()->mesh, mine);
  // 1600 tiles make 3200 triangles; the mine's 9 tiles take 18 away, and the plate's outline
  // brings 2 back.
  EXPECT_EQ(triangles(), 3200 - 18 + 2);
  EXPECT_FALSE(isWhole(14, 20) || isWhole(16, 22));
  EXPECT_TRUE(isWhole(13, 20) && isWhole(17, 22) && isWhole(16, 23));
  // The plate's corner is at 15.5 + 1.25 = 16.75 and 21.5 - 1.25 = 20.25, less the ground's own
  // 20.
  EXPECT_LT(Distance(ground().positions.back(), {-3.25f, 0, 0.25f}), 0.001f);
  EXPECT_LT(Distance(ground().uvs[0].back(), Vector2{16.75f, 20.25f} / 40), 0.001f);

  mine.Selectable()->StartMoving();
  mine.Selectable()->UpdateMoving({0, 10, 0});
  EXPECT_EQ(triangles(), 3200);
  mine.Selectable()->FinishMoving();
  EXPECT_EQ(triangles(), 3200 - 18 + 2);
  EXPECT_TRUE(isWhole(14, 20) && !isWhole(14, 30));

  poker.RemoveBaseplate(plate);
  EXPECT_EQ(triangles(), 3200);
  poker.AddBaseplate(plate, plate.Get<MeshRenderer>()->mesh, mine);
  // The plate is still registered here; the loss of the world alone closes the hole.
  User().SetWorld(nullptr);
  EXPECT_EQ(triangles(), 3200);
}

}  // namespace
}  // namespace vorn

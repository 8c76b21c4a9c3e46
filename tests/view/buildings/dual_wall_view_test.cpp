/*
 * Places walls and a gate next to each other and reads the joins between them as text, one heading
 * per join. A wall is then lifted and moved, to see that its joins follow the neighbours while
 * staying on the ground.
 */
#include <fmt/format.h>
#include <gtest/gtest.h>

#include "foundation/math/rounding.h"
#include "sim/world/buildings/entity_selectable.h"
#include "view/buildings/walls/dual_wall_view_component.h"
#include "view/support/building_scene.h"

namespace vorn {
namespace {

// The heading of each [degrees], and a plus if it is extended.
std::string JoinsOf(const TileEntity& wall) {
  std::string text;
  for (const auto& junction : WorldScene::ViewOf<DualWallViewComponent>(wall)->Junctions()) {
    const SceneObject& piece = junction->Object();
    // The remainder folds a heading such as 359.6, which rounds to 360, back to 0.
    text += fmt::format("{}{} ", RoundToInt(EulerAngles(piece.Rotation()).y) % 360,
                        piece.FindChild("extension")->IsActiveInHierarchy() ? "+" : "");
  }
  return text;
}

TEST(WallViews, ReachOutToTheirNeighboursAndKeepTheirJoinsOnTheGround) {
  BuildingScene scene;
  scene.ShowHome();
  TileEntity& wall = scene.Build("wall-1", {34, 30});
  EXPECT_EQ(JoinsOf(wall), "");
  scene.Build("wall-2", {32, 30});
  TileEntity& gate = scene.Build("gate-1", {34, 33});
  // The gate lies three tiles off along z, heading 0, and needs the extension. The wall two tiles
  // away at lower x, heading 270, doesn't.
  EXPECT_EQ(JoinsOf(wall), "0+ 270 ");
  gate.Remove();
  scene.RunSeconds(0.4f);
  EXPECT_EQ(JoinsOf(wall), "270 ");

  wall.Selectable()->StartMoving();
  wall.Selectable()->UpdateMoving({1, 0, 0});
  scene.RunSeconds(1.5f);
  // One tile further on, the gap to the other wall is three tiles as well, so that join is now
  // extended.
  EXPECT_EQ(JoinsOf(wall), "270+ ");
  const SceneObject& join = scene.ViewOf<DualWallViewComponent>(wall)->Junctions()[0]->Object();
  EXPECT_GT(scene.ModelOf(wall).Position().y, 0.1f);
  EXPECT_NEAR(join.Position().y, 0, 1e-4);
  wall.Selectable()->FinishMoving();
  scene.RunSeconds(0.5f);
  EXPECT_NEAR(Distance(join.Position(), wall.ViewPosition()), 0, 1e-4);
}

}  // namespace
}  // namespace vorn

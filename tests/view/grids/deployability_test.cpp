/*
 * Checks the two displays of where troops may be deployed, the border grid and the marked zone,
 * against what the battle's inputs allow. Their meshes are tested as seen from above: Covers tells
 * whether a ground point is under a model, and the tests go through the tiles of the field and a
 * margin around it. The other tests follow the displays through time: when they fade, come back,
 * or are removed.
 */
#include <gtest/gtest.h>

#include "foundation/math/rounding.h"
#include "sim/battle/battle_director.h"
#include "sim/battle/inputs/input_provider.h"
#include "sim/battle/inputs/world_inputs.h"
#include "sim/battle/setups/world_setup.h"
#include "sim/home/editor/world_editor.h"
#include "view/grids/world_deployability_asset.h"
#include "view/grids/world_deployability_grid.h"
#include "view/support/world_scene.h"

namespace vorn {
namespace {

// Looked up on each call, so after a change of world it's the present view's grid and not the last
// one's.
WorldDeployabilityGrid& Border() {
  return *WorldScene::View().deployabilityGrid;
}

// Seen from above.
bool Covers(const MeshRenderer& model, Vector2 ground) {
  const Mesh& mesh = *model.mesh;
  const Vector3 point = model.Object().WorldToLocal().TransformPoint({ground.x, 0, ground.y});
  // A point is inside a triangle if it's on the same side of all three edges. Only x and z count
  // in the y of the cross product, so height plays no part. Corners in the order (0, 0), (0, 1),
  // (1, 0) in x and z count; the reverse order doesn't. The small tolerance takes in points right
  // on an edge.
  for (size_t i = 0; i < mesh.indices.size(); i += 3) {
    const auto isInside = [&](size_t side) {
      const Vector3 a = mesh.positions[mesh.indices[i + side]];
      return Cross(mesh.positions[mesh.indices[i + (side + 1) % 3]] - a, point - a).y >= -1e-4f;
    };
    if (isInside(0) && isInside(1) && isInside(2)) return true;
  }
  return false;
}

TEST(DeployabilityGrid, ItsPiecesLieAlongEveryEdgeOfTheOpenGroundAndNowhereElse) {
  WorldScene scene;
  scene.client.tunables.Deploy_ShowGrid = true;
  const WorldInputs& inputs = scene.ShowAttack().Inputs();
  Border().Show();
  scene.RunFrames(3);

  std::map<std::pair<int, int>, const MeshRenderer*> pieces;
  // Pieces are found by the tile their position falls in, so the loops below can ask for one by
  // whole numbers.
  for (const auto* piece : Border().Object().GetAllInChildren<MeshRenderer>()) {
    const Vector3 at = piece->Object().Position();
    pieces[{FloorToInt(at.x), FloorToInt(at.z)}] = piece;
  }
  // Without pieces the comparisons would say little about the shape.
  ASSERT_GT(pieces.size(), 100);
  for (int x = -10; x < 56; ++x) {
    for (int y = -10; y < 56; ++y) {
      for (const TilePosition side : {TilePosition{1, 0}, {0, 1}, {-1, 0}, {0, -1}}) {
        // The side plus itself turned by a quarter: {1, 0} gives {1, 1} and {0, 1} gives {-1, 1},
        // so the four sides reach the four corners once each.
        const TilePosition corner = side + TilePosition{-side.y, side.x};
        const auto isOpen = [&](TilePosition way) {
          return inputs.CanDeployAt(x + way.x, y + way.y);
        };
        const auto isDrawn = [&](TilePosition way) {
          // Looks 0.45 of a tile from the centre, just inside the edge, so a strip of the
          // neighbouring tile isn't taken for this one's.
          return pieces.contains({x, y}) &&
                 Covers(*pieces[{x, y}],
                        TilePosition{x, y}.ToCentreVector2() + way.ToVector2() * 0.45f);
        };
        // The strip lies on the closed tile, along the side where its neighbour is open, and
        // nowhere on open ground.
        ASSERT_EQ(isDrawn(side), !isOpen({}) && isOpen(side)) << x << " " << y;
        // A closed tile that touches open ground only at a corner needs that corner filled, or the
        // border would have a gap where it turns.
        ASSERT_TRUE(isOpen({}) || !isOpen(corner) || isDrawn(corner)) << x << " " << y;
      }
    }
  }
}

TEST(DeployabilityGrid, FadesOnceTheBattleRunsAndComesBackForASpell) {
  WorldScene scene;
  scene.client.tunables.Deploy_ShowGrid = true;
  BattleDirector& director = *scene.ShowAttack().BattleDirector();
  Border().Show();
  scene.RunSeconds(1);
  EXPECT_EQ(Border().Alpha(), 0.8f);
  director.DebugStart();
  scene.RunSeconds(1.5f);
  // The border stays faintly visible during the battle. Dragging a spell brings it back to exactly
  // 0.8 within 0.2 seconds.
  EXPECT_NEAR(Border().Alpha(), 0.3f, 0.05f);
  director.DraggingSpellChange(true);
  scene.RunSeconds(0.2f);
  EXPECT_EQ(Border().Alpha(), 0.8f);
}

TEST(DeployabilityGrid, FlashesAtHomeAfterAMoveAndIsBuiltAnewForTheNextBattle) {
  WorldScene scene;
  scene.client.tunables.Deploy_ShowGrid = true;
  WorldEditor& editor = *scene.ShowHome().FindComponent<WorldEditor>();
  editor.StartEditMode();
  editor.Selection().Select(WorldScene::FindEntity("gold-mine"));
  editor.Mover().StartMoving({});
  scene.RunSeconds(1);
  // No pieces exist while the building is being moved. They are made when the move ends and are
  // gone again five seconds later.
  EXPECT_TRUE(Border().Object().Children().empty());
  editor.Mover().StopMoving();
  scene.RunSeconds(2);
  EXPECT_EQ(Border().Alpha(), 0.8f);
  EXPECT_FALSE(Border().Object().Children().empty());
  scene.RunSeconds(3);
  EXPECT_TRUE(Border().Object().Children().empty());

  scene.ShowAttack();
  Border().Show();
  scene.RunFrames(3);
  EXPECT_FALSE(Border().Object().Children().empty());
}

TEST(DeployabilityAsset, MarksGroundThatTakesTroopsUntilAllAreDeployed) {
  WorldScene scene;
  TileWorld& world = scene.ShowAttack();
  scene.RunFrames();
  const auto& zone = *Scene::Current().Find<WorldDeployabilityAsset>()->Object().FindChild("zone");
  EXPECT_TRUE(zone.IsActive());

  int marked = 0, open = 0;
  for (float x = -10; x < 56; ++x) {
    for (float y = -10; y < 56; ++y) {
      const bool isOpen = world.Inputs().CanDeployTroop(x, y, nullptr);
      const bool isMarked = Covers(*zone.Get<MeshRenderer>(), {x, y});
      // One direction only: a marked point must be open, but an open one may be left unmarked, as
      // long as the total below stays above 85 percent.
      EXPECT_TRUE(isOpen || !isMarked) << x << " " << y;
      open += isOpen, marked += isMarked;
    }
  }
  EXPECT_GT(marked, open * 0.85f);

  for (const config::TroopTemplate* troop : world.Setup().GetTroops()) {
    world.InputProvider()->AddTroopDeploy(46, 5, *troop, 1);
  }
  // Once there is nothing left to deploy, the zone hides by itself.
  scene.RunUntil([&] { return !zone.IsActive(); }, 2);
  SceneObject& reach = SceneObject::Create("reach");  // of a boost that lands there
  // Shows the zone even with no troops left, for as long as this object exists; destroying it is
  // what ends the display.
  Scene::Current().Find<WorldDeployabilityAsset>()->ShowFor(reach);
  scene.RunFrames();
  EXPECT_TRUE(zone.IsActive());
  reach.Destroy();
  scene.RunFrames(2);
  EXPECT_FALSE(zone.IsActive());
}

}  // namespace
}  // namespace vorn

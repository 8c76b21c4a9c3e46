/*
 * Measures building models by triangle count and height. Configured models are loaded for each
 * faction and compared level by level along their upgrade path, a small LevelModel is traced
 * through numbers worked out by hand, and portrait models are checked for what gets added to them.
 * Models are loaded beneath a fresh stage object once a WorldScene is set up.
 */
#include <gtest/gtest.h>

#include <map>

#include "config/entities/assets.h"
#include "config/entities/buildings.h"
#include "config/game_data.h"
#include "content/loading/load_into.h"
#include "view/buildings/level_model.h"
#include "view/buildings/walls/dual_wall_view_component.h"
#include "view/support/world_scene.h"

namespace vorn {
namespace {

// Three indices make a triangle. Renderers that have no mesh are passed over and add nothing.
size_t TrianglesOf(const SceneObject& model) {
  size_t triangles = 0;
  for (const MeshRenderer* part : model.GetAllInChildren<MeshRenderer>()) {
    if (part->mesh) triangles += part->mesh->indices.size() / 3;
  }
  return triangles;
}

TEST(BuildingModels, EachLevelOfEachFactionHasALookOfItsOwnWithinTheBudget) {
  WorldScene scene;
  for (const config::FactionConfig& faction : Data().factionConfigs) {
    // Made anew for each faction, so looks are compared within one faction only.
    std::map<std::string, std::pair<size_t, float>> levelBefore;  // by line
    for (const config::BuildingTemplate& building : Data().buildings) {
      SCOPED_TRACE(faction.id + " " + building.id);
      SceneObject* model = LoadInto(&SceneObject::Create("stage"),
                                    GetPrefab(QueryEnv{Data()}, &building, &faction), {});
      ASSERT_NE(model, nullptr);
      LevelModel::ShowLevel(*model, building.level);

      const std::pair look{TrianglesOf(*model), BoundsOfSubtree(*model).max.y};
      EXPECT_LE(look.first, building.buildingUpgradePath_id == "wall" ? 40u : 300u);
      // The exchange stores this look and hands back the one before it on the same path. The first
      // building of a path meets {0, 0}, so an empty model fails too. Only neighbours in config
      // order are compared, not all pairs.
      EXPECT_NE(std::exchange(levelBefore[building.buildingUpgradePath_id], look), look);
      model->DestroyNow();
    }
  }
}

TEST(LevelModels, ShowTheShapesOfTheirLevelAsOneMesh) {
  WorldScene scene;
  scene.Write("tower.xml", R"(
    <levelModel>
      <levels stretch="0.5"><block size="1 2 1"/></levels>
      <levels from="2" to="3" rise="2"><cone sides="4" height="2"/></levels>
      <levelModel id="head" position="0 2 0" rise="1"/>
    </levelModel>)");
  SceneObject& tower = Service<Assets>().Load<ObjectTemplate>("tower").Instantiate();
  // The order jumps up and down, so shapes of a higher level must also go away again. Block: 2
  // high, plus half of that per level, so 4 at level 3; the cone's 2 on top make 6. Head: 2 + 1
  // per level, so 4. Level 99 looks as level 5 would: 2 + 4 * 1 = 6.
  const struct {
    int32_t level;
    size_t triangles;
    float top, head;
  } cases[] = {{3, 14, 6, 4}, {1, 10, 2, 2}, {2, 14, 4, 3}, {4, 10, 5, 5}, {99, 10, 6, 6}};
  for (const auto& expected : cases) {
    SCOPED_TRACE(expected.level);
    LevelModel::ShowLevel(tower, expected.level);
    EXPECT_EQ(TrianglesOf(tower), expected.triangles);
    EXPECT_FLOAT_EQ(tower.Get<LevelModel>()->mesh->bounds.max.y, expected.top);
    EXPECT_FLOAT_EQ(tower.FindChild("head")->LocalPosition().y, expected.head);
  }
}

TEST(BuildingPortraits, ShowTheLevelTheGoodsAndTheArmsOfAWall) {
  WorldScene scene;
  const auto portrait = [](const char* id) -> SceneObject& {
    const config::BuildingTemplate* building = Data().GetBuildingById(id);
    SceneObject& model =
        *LoadInto(&SceneObject::Create("stage"), building->factionPrefab.front().prefab(), {});
    model.Broadcast("PrepareFor3DPortrait", building);
    return model;
  };
  EXPECT_GT(TrianglesOf(portrait("mortar-3")), TrianglesOf(portrait("mortar-1")));
  EXPECT_NE(portrait("vault-1").FindChild("gold_pile"), nullptr);
  const SceneObject& wall = portrait("wall-1");
  EXPECT_EQ(wall.Get<DualWallViewComponent>()->Junctions().size(), 2u);
  EXPECT_EQ(wall.LocalPosition(), (Vector3{0.75f, 0, -0.75f}));
  const SceneObject& pad = portrait("drone-pad-1");
  // The dock is looked at only after frames have run, unlike the other portraits, which are
  // checked straight after the broadcast.
  scene.RunFrames(2);
  EXPECT_EQ(pad.FindChild("levelModel/dock")->Children().size(), 1u);
}

}  // namespace
}  // namespace vorn

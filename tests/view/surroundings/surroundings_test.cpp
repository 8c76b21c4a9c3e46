/*
 * Runs the pieces round the battlefield in small made-up scenes and reads the outcome from
 * materials, the global lighting, child counts and mesh vertices. Lights and lightmaps work on one
 * shared Lighting service, so their tests look above all at what is left after a component is
 * switched off or destroyed. Scenes are built from markup, frames are run where a component needs
 * them, and then the result is read.
 */
#include <fmt/format.h>
#include <gtest/gtest.h>

#include <algorithm>
#include <set>
#include <string>

#include "config/access/config.h"
#include "content/device/vorn_device.h"
#include "engine/drawing/cameras/camera.h"
#include "engine/drawing/lights/sun.h"
#include "engine/drawing/renderers/mesh_renderer.h"
#include "records/config/ui.h"
#include "ui/dialogs/basic_dialog.h"
#include "view/support/world_scene.h"
#include "view/surroundings/canvas_background_settings.h"
#include "view/surroundings/lightmap_canister.h"
#include "view/travel/scene_cache.h"

namespace vorn {
namespace {

float AmbientIntensity() {
  return Service<Lighting>().ambient.intensity;
}

TEST(Water, ScrollsItsOwnMaterialAndWrapsRound) {
  SessionScene scene;
  const SceneObject& sea = scene.Make(R"(<model><material shader="shaders/water"/>
      <Water wavesSpeed="0.6 -0.6" tiling="2 3" foamIntensity="0.5"/></model>)");
  scene.RunFrames(60);
  const Material& material = *sea.Get<MeshRenderer>()->SharedMaterial();
  // Two seconds at 0.6 come to 1.2, and the whole turn is dropped, which leaves 0.2. The negative
  // axis wraps the same way to -0.2 and not to 0.8.
  EXPECT_LT(Distance(material.TextureOffset("_WaveTex"), {0.2f, -0.2f}), 0.03f);
  // The waves' speed must not leak into the foam, which takes just the tiling.
  EXPECT_EQ(material.TextureOffset("_FoamTex"), Vector2());
  EXPECT_EQ(material.TextureScale("_FoamTex"), (Vector2{2, 3}));
  EXPECT_EQ(material.GetFloat("_FoamIntensity"), 0.5f);
}

TEST(SkyboxTracker, FitsTheSkyToTheCameraOrSaysWhatItLacks) {
  SessionScene scene;
  scene.Make(R"(<camera main="true" near="0.3" far="1000"/>)");
  auto& sky = *scene.Make(R"(<model material="materials/skybox"><SkyboxTracker/><sphere/></model>)")
                   .Get<MeshRenderer>();
  // This one has no renderer to fit, so it must log the lack and let the scene go on.
  scene.Make("<object><SkyboxTracker/></object>");
  scene.RunFrames(2);
  // 1000 - 0.3 - 1: the distance between the planes, less one unit.
  EXPECT_FLOAT_EQ(sky.SharedMaterial()->GetFloat("_Scale"), 998.7f);
  EXPECT_TRUE(sky.Bounds().IsEmpty());
  EXPECT_TRUE(scene.Logged("No model renderer on skybox"));
}

TEST(AmbientLight, TheFirstIsInForceAndRestoresWhatItFound) {
  TestScene test;
  SceneObject& first =
      test.Make(R"(<object><AmbientLight><ambient intensity="2"/></AmbientLight></object>)");
  SceneObject& second =
      test.Make(R"(<object><AmbientLight><ambient intensity="3"/></AmbientLight></object>)");
  // The second finds a light in force and stays out, so its end must change nothing; the first
  // puts back the 1 that it found.
  EXPECT_EQ(AmbientIntensity(), 2);
  second.DestroyNow();
  EXPECT_EQ(AmbientIntensity(), 2);
  first.DestroyNow();
  EXPECT_EQ(AmbientIntensity(), 1);
}

TEST(LightmapCanister, BringsItsLightingAndGivesTheFormerBackEachTime) {
  SessionScene scene;
  const Texture former;
  Service<Lighting>().lightmaps = {&former};
  // The path "gone" leads to no child and has to be passed over without keeping the wall from its
  // index.
  SceneObject& room = scene.Make(R"(<object><LightmapCanister skybox="materials/sky">
      <ambient intensity="2"/><mesh rendererPath="gone"/><mesh rendererPath="wall" lightmapIndex="3"/>
      </LightmapCanister><model id="wall"/></object>)");
  EXPECT_EQ(room.GetInChildren<MeshRenderer>()->lightmap, 3);
  // While halted, switching the room off leaves its lighting in place: intensity 2 and its own
  // empty list of lightmaps. The third round shows that the former lighting, intensity 1 and one
  // lightmap, is still remembered after the room was switched on over its own.
  for (const bool halted : {false, true, false}) {
    EXPECT_EQ(AmbientIntensity(), 2);
    EXPECT_TRUE(Service<Lighting>().sky);
    room.Get<LightmapSaver>()->haltCaptureDeploy = halted;
    room.SetActive(false);
    EXPECT_EQ(AmbientIntensity(), halted ? 2 : 1);
    EXPECT_EQ(Service<Lighting>().lightmaps.size(), halted ? 0 : 1);
    room.SetActive(true);
  }
}

TEST(LightmapCanister, KeepsItsLightingUnderAnotherSceneOfTheCache) {
  SessionScene scene;
  Config::Instance().clientFeatures.DebugForceFeatureEnabled(
      ClientFeatureType::SceneTransitionedManagedLightmaps, true);
  SceneCache cache;
  const auto show = [&](int intensity) -> SceneObject& {
    SceneObject& room = scene.Make(fmt::format(
        "<object><LightmapCanister><ambient intensity='{}'/></LightmapCanister></object>",
        intensity));
    cache.AddScene(room);
    return room;
  };
  SceneObject& below = show(2);
  SceneObject& above = show(3);
  EXPECT_EQ(AmbientIntensity(), 3);
  // The upper room is switched off first and leaves the cache after that, and by then the lower
  // one's 2 has to be back. The 1 from before both returns when the lower goes too.
  above.SetActive(false);
  cache.RemoveScene(above);
  EXPECT_EQ(AmbientIntensity(), 2);
  below.SetActive(false);
  EXPECT_EQ(AmbientIntensity(), 1);
}

TEST(CanvasBackgroundSettings, DrawsOneEffectForEachLevelOnceUntilAScriptReplacesThem) {
  SessionScene scene({.moreConfig = R"(canvases { id: "test"
      environmentalEffects { vfxPrefab_id: "lone-gull" }
      environmentalEffects { spawnChance: 5 subEnvironmentalEffects { vfxPrefab_id: "gulls" spawnChance: 1
                                              subEnvironmentalEffects { vfxPrefab_id: "gulls" } } }
      environmentalEffects { vfxPrefab_id: "lone-gull" } })"});
  SceneObject& top = scene.Make("<object><CanvasBackgroundSettings/></object>");
  auto& settings = *top.Get<CanvasBackgroundSettings>();
  settings.Setup(*Data().GetCanvaseById("test"));
  // A second call for the same canvas adds nothing to the first.
  settings.Setup(*Data().GetCanvaseById("test"));
  // The entry with chance 5 names no prefab itself; each of the two levels under it offers one
  // "gulls", which accounts for the two children.
  ASSERT_EQ(top.Children().size(), 2);
  EXPECT_EQ(top.Children()[0]->Children().size(), 3);  // a flock

  settings.SpawnEnvironmentalEffects(std::array{Data().GetMavelAssetById("lone-gull")});
  scene.RunFrames();
  // The two flocks are gone and the one effect that was handed in stands in their place.
  ASSERT_EQ(top.Children().size(), 1);
  EXPECT_EQ(top.Children()[0]->Children().size(), 1);
}

TEST(Trails, MeetAtTheCastleAndLeaveTheFieldWhereTheyDid) {
  WorldScene scene;
  scene.ShowAttack("gift-field");
  SceneObject& trails = scene.Make(R"(<model position="22 0 22"><Trails/>
      <outline points="0 0, 0 22, 22 0" height="0"/></model>)");
  scene.RunFrames();
  // The simulation has height as its third coordinate and the scene as its second.
  const Vector3 castle = SwapYZ(WorldScene::FindEntity("castle")->CenterPosition());
  const auto has = [&](Vector3 place) {
    return std::ranges::any_of(trails.Get<MeshRenderer>()->mesh->positions, [&](Vector3 vertex) {
      return Distance(vertex + Vector3{22, 0, 22}, {place.x, 0, place.z}) < 0.1f;
    });
  };
  // The trails meet at the castle. The other two outline points, 0, 22 and 22, 0, keep their
  // places, which are 22, 44 and 44, 22 once the model's own 22, 22 is added.
  EXPECT_TRUE(has(castle));
  EXPECT_TRUE(has({22, 0, 44}));
  EXPECT_TRUE(has({44, 0, 22}));
}

// The weak device's frame has no time for more.
TEST(Islands, ThePlainOnesAreCheapAndCastNoShadows) {
  SessionScene scene;
  // Canvases may share a bundle; the set has each name loaded once.
  std::set<std::string> names;
  for (const config::CanvasConfig& canvas : Data().canvases) {
    for (const auto& bundle : canvas.sceneBundle) names.insert(bundle.scene + ".low");
  }
  for (const std::string& name : names) {
    Scene::Current().Load(Service<Assets>().Load<ObjectTemplate>(name));
    scene.RunFrames();
    size_t triangles = 0;
    for (const MeshRenderer* model : Scene::Current().FindAll<MeshRenderer>()) {
      triangles += model->mesh->indices.size() / 3;
      EXPECT_FALSE(model->castsShadows);
    }
    EXPECT_LT(triangles, 6000) << name;
    EXPECT_FALSE(Scene::Current().Find<Sun>()->shadows);
  }
}

TEST(CameraBackgroundUIBlur, TheWorldRestsBehindADialog) {
  for (const bool canBlur : {true, false}) {
    WorldScene scene;
    Service<VornDevice>().GetAndApplyProfile(Data(), {canBlur ? "" : "software graphics", 4000});
    const TileWorld& world = scene.ShowHome();
    const Camera& camera = *WorldScene::View().EngineCamera();
    BasicDialog* dialog = BasicDialog::Show("Hello");
    scene.RunFrames(2);
    EXPECT_TRUE(world.PausedForDialog());
    // With blur the camera is switched off under the dialog and isStill stays false; without it
    // the camera stays on and isStill is set. Closing the dialog has to undo either one.
    EXPECT_NE(camera.IsEnabled(), canBlur);
    EXPECT_NE(camera.isStill, canBlur);

    dialog->Close();
    scene.RunFrames(2);
    EXPECT_FALSE(world.PausedForDialog());
    EXPECT_TRUE(camera.IsEnabled());
    EXPECT_FALSE(camera.isStill);
  }
}

}  // namespace
}  // namespace vorn

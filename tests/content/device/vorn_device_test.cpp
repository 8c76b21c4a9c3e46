/*
 * Checks how a device's model and memory choose a profile, and how that profile sets up the
 * engine. Matching of expressions, choice of profile and naming of low-detail assets are tested as
 * plain functions. The fixture test then applies profiles to the shared screen and lighting
 * services, and the last test loads a small world whose controller turns detail levels into shader
 * keywords and tints a mesh.
 */
#include "content/device/vorn_device.h"

#include "content/device/device_matching.h"
#include "content/device/graphics_fidelity_controller.h"
#include "content/loading/loader_fixture.h"
#include "engine/drawing/drawing.h"
#include "engine/drawing/lights/lighting.h"
#include "engine/drawing/renderers/renderer.h"
#include "engine/drawing/screen.h"
#include "engine/templates/object_template.h"
#include "system/files/packaged_resources.h"

namespace vorn {
namespace {

TEST(DeviceMatching, Expressions) {
  // Case is ignored, lines are separate expressions, and the space around them is dropped. Without
  // a star the whole model must match, so "sm-g9" fails. "*g*" and "*f" would fit the model but
  // are refused: one letter beside a star is too little.
  const std::pair<const char*, bool> cases[] = {
      {"sm-g9*", true}, {"*930F", true}, {"*g93*", true},  {"x\n sm-g930f \r\ny", true},
      {"*g*", false},   {"*f", false},   {"g930*", false}, {"*g93", false},
      {"sm-g9", false}, {"***", false},  {"", false}};
  for (const auto& [expressions, matches] : cases) {
    EXPECT_EQ(MatchesDeviceExpression("SM-G930F", expressions), matches) << expressions;
  }
}

TEST(DeviceMatching, TheModelCountsBeforeTheMemory) {
  // The priorities include both ends of the 32-bit range, where comparing by subtraction would
  // overflow.
  const auto config = FromText<config::GameConfig>(R"(
    deviceProfiles { id: "rest" priority: -2147483648 }
    deviceProfiles { id: "named" priority: 1 models: "old*" }
    deviceProfiles { id: "middle" priority: 5 AndroidMinMemory: 2000 }
    deviceProfiles { id: "top" priority: 2147483647 AndroidMinMemory: 4000 })");
  // With 8000 of memory "top" would fit and has the higher priority, yet the match by model wins.
  EXPECT_EQ(GetMatchingProfile(config, "old one", 8000).id, "named");
  EXPECT_EQ(GetMatchingProfile(config, "new", 4000).id, "top");
  EXPECT_EQ(GetMatchingProfile(config, "new", 3999).id, "middle");
  EXPECT_EQ(GetMatchingProfile(config, "new", 100).id, "rest");
  // Without any profiles the result is a default one that still allows one slow load per tick.
  EXPECT_EQ(GetMatchingProfile({}, "new", 100).maxSlowLoadsPerTick, 1);
}

TEST(LevelOfDetail, TheMarkGoesBeforeTheExtension) {
  // A dot in a folder name or at the start of a file name begins no extension, so the mark goes at
  // the end there.
  const std::pair<const char*, const char*> cases[] = {
      {"m/tank.dat", "m/tank_low.dat"}, {"a.b/tank", "a.b/tank_low"}, {".hidden", ".hidden_low"}};
  for (const auto& [high, low] : cases) {
    EXPECT_EQ(LODUtils::FormatForLOD(high, ELODLevel::Low), low);
    EXPECT_EQ(LODUtils::FormatForLOD(high, ELODLevel::High), high);
    EXPECT_EQ(LODUtils::GetBaseAsset(low), high);
    EXPECT_EQ(LODUtils::GetLODLevel(low), ELODLevel::Low);
    EXPECT_EQ(LODUtils::GetLODLevel(high), ELODLevel::High);
  }
}

using Devices = LoaderFixture;

TEST_F(Devices, AProfileSetsUpTheEngine) {
  const GameData data(FromText<config::GameConfig>(R"(
    deviceProfiles { id: "good" }
    deviceProfiles { id: "weak" priority: 1 models: "weak" useLowQualityAssets: true
                     disableShadows: true disableBlur: true resolutionCap: 720 }
    deviceSafeRegions { id: "notch" safeRegions: "weak" leftOffset: 40 })"));
  Screen& screen = Service<Screen>();
  screen.Resize(2560, 1440);
  device.GetAndApplyProfile(data, {"weak", 600});
  EXPECT_TRUE(device.isLowPerformance && device.isLowMemory && !device.IsBlurSupported());
  EXPECT_EQ(device.generalLOD, ELODLevel::Low);
  EXPECT_FALSE(Service<Lighting>().shadows);
  EXPECT_FALSE(device.safeRegion) << "the feature is off";
  // The cap of 720 limits the height and the width follows in proportion: 2560 * 720 / 1440 =
  // 1280.
  EXPECT_EQ(screen.Size(), (Vector2{1280, 720}));
  screen.Resize(1920, 1080);
  // The cap acts when a profile is applied, so a later Resize is taken as it is.
  EXPECT_EQ(screen.Height(), 1080);

  client.config.clientFeatures.DebugForceFeatureEnabled(ClientFeatureType::UISafeRegions, true);
  device.GetAndApplyProfile(data, {"weak", 600});
  ASSERT_TRUE(device.safeRegion);
  EXPECT_EQ(device.safeRegion->leftOffset, 40u);
  // Another model with 640 of memory gets "good", and what "weak" had switched must be undone:
  // flags, safe region and shadows.
  device.GetAndApplyProfile(data, {"other", 640});
  EXPECT_FALSE(device.isLowPerformance || device.isLowMemory || device.safeRegion);
  EXPECT_TRUE(Service<Lighting>().shadows);
}

TEST(DeviceFidelity, AWorldsSceneFollowsTheLevelsAndTheKindOfWorld) {
  TestClient client;
  Scene scene{client.machine.clock, client.machine.routines};
  Folder files = client.folder.Below("assets");
  files.Write("world.xml", R"(<object><GraphicsFidelityController moodColorEdit="#ff0000"/>
                                <model id="moodMesh" material="materials/unlit"><plane/></model></object>)");
  Service<Assets>().Mount(std::make_unique<AssetFolder>(UnpackedAssets()));
  Service<Assets>().Mount(std::make_unique<AssetFolder>(files));
  // Set before the world is loaded and its first frame run, after which the keywords must reflect
  // it.
  Service<VornDevice>().waterLOD = ELODLevel::High;
  SceneObject& world = Service<Assets>().Load<ObjectTemplate>("world").Instantiate();
  scene.RunFrame();
  EXPECT_TRUE(Service<Drawing>().globals.HasKeyword("LOD_LIGHTING_LOW"));
  EXPECT_FALSE(Service<Drawing>().globals.HasKeyword("LOD_WATER_LOW"));

  // For the home world the tint comes from moodColorEdit, and #ff0000 arrives as full red with an
  // alpha of 1.
  world.Get<GraphicsFidelityController>()->UpdateMoodVisuals(client.Home());
  EXPECT_EQ(world.GetInChildren<Renderer>()->SharedMaterial()->GetColor(kMainColor),
            (Color{1, 0, 0, 1}));
}

}  // namespace
}  // namespace vorn

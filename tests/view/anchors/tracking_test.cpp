/*
 * Checks widgets that follow something in the world: overlays on the castle, a bubble on an object
 * and a spotlight on a fixed point. Each test shows a home or a battle, starts the tracking, moves
 * the camera or the target and runs frames, in which the widgets catch up. WayFrom then measures
 * in pixels how far a widget is from where the camera projects a given world point.
 */
#include <gtest/gtest.h>

#include "config/access/config.h"
#include "engine/drawing/cameras/camera.h"
#include "sim/home/edit_mode.h"
#include "view/anchors/spot_light_ui.h"
#include "view/anchors/transform_tracking_ui.h"
#include "view/anchors/world_tracking_ui.h"
#include "view/support/world_scene.h"

namespace vorn {
namespace {

struct Anchors : testing::Test {
  // A home or battle has to be shown first, since Castle dereferences what it finds. The result is
  // a Handle because an overlay destroys itself with what it tracks.
  Handle<SceneObject> ShowOverCastle(const std::string& component) {
    SceneObject& overlay = scene.Show("<widget>" + component + "</widget>");
    overlay.Get<WorldTrackingUI>()->Track(Castle());
    return &overlay;
  }
  TileEntity& Castle() const { return *scene.FindEntity("castle"); }
  // [pixels]
  float WayFrom(const SceneObject& overlay, Vector3 point) const {
    return Distance(scene.root->ToScreen({}, overlay),
                    ToVector2(scene.View().EngineCamera()->WorldToScreen(point)));
  }

  WorldScene scene;
};

TEST_F(Anchors, AnOverlayCoversItsEntityAtEveryHeightAndEndsWithIt) {
  scene.ShowHome();
  const auto overlay =
      ShowOverCastle("<WorldTrackingUI offset='0 10 0' worldOffset='1 0 0' scaling='50'/>");
  const auto plain = ShowOverCastle("<WorldTrackingUI/>");
  // The offset of 10 shrinks as the camera rises, to 5 at height 50, while the worldOffset of 1
  // stays the same. The scale is 50 / height, so 2 and then 1; without scaling it remains 1.
  for (const auto& [height, raised] : {std::pair{25.0f, 10.0f}, {50, 5}}) {
    scene.LookAt(Vector2{10, 30}, height);
    scene.RunFrames();
    EXPECT_LT(WayFrom(*overlay, Castle().ViewPosition() + Vector3{1, raised, 0}), 0.1);
    EXPECT_FLOAT_EQ(overlay->LocalScale().x, 50 / height);
    EXPECT_EQ(plain->LocalScale().x, 1);
  }
  Castle().Remove();
  scene.RunFrames();
  EXPECT_FALSE(overlay || plain);
}

TEST_F(Anchors, AnOverlayEndsWithItsWorldEvenWhileHidden) {
  scene.ShowBattle("small");
  const auto overlay = ShowOverCastle("<WorldTrackingUI/>");
  // An overlay that is switched off must still notice the end, or it would be left behind.
  overlay->SetActive(false);
  scene.World().End();
  scene.RunFrames();
  EXPECT_FALSE(overlay);
}

TEST_F(Anchors, OverlaysFadeFromAfarOnlyAtHome) {
  const float threshold = Config::UIConfig().buildingOverlayVisibilityThreshold;
  for (const bool atHome : {true, false}) {
    atHome ? void(scene.ShowHome()) : void(scene.ShowBattle("small"));
    const auto overlay = ShowOverCastle("<WorldTrackingUI hideWhenZoomedOut='true'/>");
    // The bool serves as the expected alpha, 0 or 1. Just above the threshold an overlay vanishes
    // at home but not in battle; exactly at the threshold it is visible in both.
    for (const auto& [height, alpha] : {std::pair{threshold + 1, !atHome}, {threshold, true}}) {
      scene.LookAt({}, height);
      scene.RunSeconds(1);
      EXPECT_EQ(overlay->Get<Widget>()->Alpha(), alpha) << height;
    }
  }
}

TEST_F(Anchors, AnOverlayOfTheBaseHidesWhileThatIsEdited) {
  EditMode& editMode = *scene.ShowHome().FindComponent<EditMode>();
  const auto overlay = ShowOverCastle("<WorldCanvasOverlayUI/>");
  scene.RunFrames();
  for (const bool editing : {true, false}) {
    // Takes effect at once, without a frame in between.
    editMode.SetActive(editing);
    EXPECT_EQ(overlay->IsActive(), !editing);
  }
}

TEST_F(Anchors, ObjectsAndPointsAreFollowedToo) {
  // Forced on before the overlays are made, so that the test does not depend on the configured
  // value.
  Config::Instance().clientFeatures.DebugForceFeatureEnabled(
      ClientFeatureType::HideWorldOverlaysBehindCamera, true);
  scene.ShowHome();
  scene.LookAt({}, 20);
  SceneObject& target = scene.Make("<object position='20 0 24'/>");
  SceneObject& spot = scene.Show("<widget><SpotLightUI/></widget>");
  const Handle<TransformTrackingUI> bubble =
      scene
          .Show(
              "<widget><TransformTrackingUI offset='0 2 0' zoomScaleFactor='9' "
              "heightScaleFactor='10'/></widget>")
          .Get<TransformTrackingUI>();
  scene.RunFrames(2);
  bubble->Track(target);
  spot.Get<SpotLightUI>()->Track({25, 0, 21});
  scene.RunFrames();
  // The target's position plus the bubble's offset of 2 upwards.
  EXPECT_LT(WayFrom(bubble->Object(), {20, 2, 24}), 0.1);
  EXPECT_LT(WayFrom(spot, {25, 0, 21}), 0.1);
  // The height factor gives 10 / 20 = 0.5 at this camera height. The zoom factor would have given
  // 0.45.
  EXPECT_FLOAT_EQ(bubble->Object().LocalScale().x, 0.5);
  EXPECT_TRUE(bubble->IsInViewablePosition());

  const SceneObject& eye = scene.View().EngineCamera()->Object();
  // Ten units behind the camera, where a projected point could still fall within the screen. The
  // direction has to be checked as well.
  target.SetPosition(eye.Position() - eye.Forward() * 10);
  scene.RunFrames();
  EXPECT_FALSE(bubble->IsInViewablePosition());
  target.DestroyNow();
  scene.RunFrames();
  EXPECT_FALSE(bubble);
}

}  // namespace
}  // namespace vorn

/*
 * Draws off screen and reads pixels back to check the blurred picture that stands in for the world
 * behind a window. A second test checks the background that drifts as the device is tilted.
 */
#include "ui/backgrounds/background_ui_blur.h"

#include <gtest/gtest.h>

#include "config/access/config.h"
#include "content/device/vorn_device.h"
#include "engine/drawing/cameras/camera.h"
#include "engine/drawing/drawing.h"
#include "engine/widgets/sprites/picture.h"
#include "ui/support/ui_scene.h"

namespace vorn {
namespace {

TEST(BackgroundUiBlur, FreezesTheWorldSoftensItAndLetsItGo) {
  UiScene scene;
  scene.SetScreen(320, 180);
  Service<VornDevice>().GetAndApplyProfile(Config::Shared(), {"a fine machine", 8192});
  Drawing& drawing = Service<Drawing>();
  drawing.Start(Gpu::OpenOffScreen());
  drawing.drawsFrames = false;
  Camera* left = scene.Make("<camera layers='none' background='#000000'/>").Get<Camera>();
  // Red covers the right half of a screen 320 wide, so the hard edge lies at x = 160, where the
  // blur has to show.
  Camera* right = scene.Make("<camera layers='none' background='#ff0000' viewport='0.5 0 0.5 1'/>")
                      .Get<Camera>();
  BackgroundUIBlur& blur = BackgroundUIBlur::Create(scene.root->Object());
  const Picture& picture = *blur.Object().Get<Picture>();
  // Asks for the texture anew each time, as the picture may have changed it.
  const auto redAt = [&](int x) { return drawing.ReadBack(*picture.GetTexture()).At(x, 90).r; };

  blur.BlurOutCamera({left, right});
  EXPECT_FALSE(left->IsEnabled() || right->IsEnabled() || left->target);
  EXPECT_EQ(picture.Size(), scene.root->Size());
  scene.RunSeconds(0.5f);
  EXPECT_LT(redAt(100), 0.01);
  // Softened, the edge is about half red, while 60 pixels to either side the colours are still
  // pure.
  EXPECT_NEAR(redAt(160), 0.5, 0.15);
  EXPECT_GT(redAt(220), 0.99);
  EXPECT_EQ(picture.Size(), (Vector2{1357, 764}));

  blur.BlurOut();
  scene.RunFrames(5);
  // Half faded after 5 frames, so the 6 that follow are enough to finish.
  EXPECT_NEAR(picture.GetColor().a, 0.5, 0.02);
  scene.RunFrames(6);
  // The object is switched off but not destroyed, so the references to it still hold.
  EXPECT_FALSE(blur.Object().IsActive() || picture.GetTexture());
}

TEST(BackgroundUiAcclerometer, DriftsAgainstTheTiltAndNeverShowsAnEdge) {
  WidgetScene scene;
  Service<Input>().SetAcceleration({0.3f, 0, 0});
  scene.Show("<widget name='drifting'><BackgroundUIAcclerometer/></widget>");
  scene.RunSeconds(1);
  EXPECT_NEAR(scene.RectOf("drifting").Center().x, 0, 1e-3);
  Service<Input>().SetAcceleration({1, 0, 1});
  scene.RunSeconds(3);
  const Rect rect = scene.RectOf("drifting");
  EXPECT_NEAR(rect.Center().x, -21.6, 0.01);
  EXPECT_NEAR(rect.Center().y, 21.6, 0.01);
  // The widget still covers the whole root after drifting 21.6 both ways, so no edge comes into
  // view.
  EXPECT_EQ(Intersection(rect, scene.root->LocalRect()), scene.root->LocalRect());
}

}  // namespace
}  // namespace vorn

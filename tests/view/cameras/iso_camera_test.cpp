/*
 * Drives the camera over a home world with simulated touches, wheel turns and direct calls, then
 * reads the result back as pixels, ground points and, in one test, a drawn picture. The fixture
 * takes the camera from the world view and puts it over the middle tile at height 50, the state
 * each test starts from. The helpers run frames after the input they send, so the camera has acted
 * on it before anything is measured. Expected places are found by projecting between screen and
 * ground, not by repeating the camera's own sums.
 */
#include "view/cameras/iso_camera.h"

#include <gtest/gtest.h>

#include "content/device/vorn_device.h"
#include "engine/drawing/drawing.h"
#include "engine/drawing/screen.h"
#include "view/support/world_scene.h"
#include "view/surroundings/skybox_tracker.h"

namespace vorn {
namespace {

// The corners used below run from 0 to 44 on both axes, so this is their exact centre.
constexpr Vector2 kMiddleTile{22, 22};

class IsoCameraTest : public testing::Test {
 protected:
  IsoCameraTest() {
    // The home is shown before the view is asked for its camera, and a frame runs after the jump,
    // before a test projects points.
    scene.ShowHome();
    camera = WorldScene::View().camera;
    camera->JumpTo(kMiddleTile, 50);
    scene.RunFrames();
  }

  static Vector2 MiddlePixel() { return Service<Screen>().Size() / 2; }
  // A ground point is a pair of x and z at height 0: {27, 18} means the world point (27, 0, 18).
  Vector2 PixelOf(Vector2 ground) const {
    return ToVector2(camera->theCamera->WorldToScreen({ground.x, 0, ground.y}));
  }
  static Vector2 GroundUnder(Vector2 pixel) {
    return ToVector2(WorldScene::View().GetGroundPointFromScreen(pixel));
  }

  // From the middle of the screen. Without `flick` the hand rests before it lets go.
  void Drag(Vector2 pixels, bool flick = false) {
    input.Press(MiddlePixel());
    scene.RunFrames();
    // Two moves with frames after each, so the camera sees a motion and not one leap: {200, 0}
    // passes through 100 pixels, then 200.
    for (const float share : {0.5f, 1.0f}) {
      input.Move(MiddlePixel() + pixels * share);
      scene.RunFrames();
    }
    if (!flick) scene.RunFrames();
    input.Release(MiddlePixel() + pixels);
    scene.RunFrames();
  }
  // The zoom takes several frames; after ten it's within 0.01 of its limit even when the wheel
  // asked for far more.
  void Scroll(float notches) {
    input.TurnWheel(notches);
    scene.RunFrames(10);
  }

  // Every kind of world on every kind of device and screen, zoomed all the way in and out.
  void ForEachView(int screenHeight, const std::function<void()>& check) {
    // A height of 720 gives widths of 960 and 1600. With three kinds and two zooms the check runs
    // 12 times.
    for (const int width : {screenHeight * 4 / 3, screenHeight * 20 / 9}) {
      Service<Screen>().Resize(width, screenHeight);
      for (const std::string_view kind : {"home", "battle", "weak device"}) {
        Service<VornDevice>().isLowPerformance = kind == "weak device";
        camera->SetUpForWorldType(kind == "battle");
        for (const float notches : {-100.0f, 100.0f}) {
          SCOPED_TRACE(testing::Message() << kind << ", width " << width << ", wheel " << notches);
          Scroll(notches);
          check();
        }
      }
    }
  }

  WorldScene scene;
  Input& input = Service<Input>();
  IsoCamera* camera;
};

// A mirrored or turned view would show every base the wrong way round.
TEST_F(IsoCameraTest, TheAttackersCornerIsAtTheBottomAndTheFirstTileOnTheLeft) {
  const auto directionOf = [&](Vector2 corner) {
    return Normalized(PixelOf(corner) - MiddlePixel());
  };
  // Screen y grows upwards, so {0, -1} is the bottom. Both vectors have length 1, so 0.01 allows a
  // turn of about half a degree.
  EXPECT_LT(Distance(directionOf({0, 0}), {-1, 0}), 0.01f);
  EXPECT_LT(Distance(directionOf({44, 0}), {0, -1}), 0.01f);
  EXPECT_LT(Distance(directionOf({44, 44}), {1, 0}), 0.01f);
  EXPECT_LT(Distance(directionOf({0, 44}), {0, 1}), 0.01f);
}

TEST_F(IsoCameraTest, EveryCornerCanBeDraggedWellIntoView) {
  ForEachView(720, [&] {
    for (const Vector2 corner : {Vector2{0, 0}, {44, 0}, {44, 44}, {0, 44}}) {
      for (int drag = 0; drag < 12; ++drag) {
        // The ground follows the hand, so the drag is the way from where the wanted point is seen
        // to the middle. A step is at most a quarter of the height, 7.75 tiles at height 31;
        // twelve of those make 93, more than the field's diagonal of about 62.
        const Vector2 way = corner - camera->GetCurrentPan();
        const Vector2 step = Normalized(way) * std::min(Magnitude(way), camera->CameraHeight() / 4);
        Drag(MiddlePixel() - PixelOf(camera->GetCurrentPan() + step));
      }
      // Room on one side and on the other; a corner that is off the screen makes one of them
      // negative and fails.
      const Vector2 pixel = PixelOf(corner), left = Service<Screen>().Size() - pixel;
      EXPECT_GT(std::min(pixel.x, left.x), 96) << corner.x << " " << corner.y;
      EXPECT_GT(std::min(pixel.y, left.y), 48) << corner.x << " " << corner.y;
    }
  });
}

TEST_F(IsoCameraTest, NoDragLeavesTheBoundsOrShowsTheEndOfTheWorld) {
  Drawing& drawing = Service<Drawing>();
  drawing.Start(Gpu::OpenOffScreen());
  drawing.drawsFrames = false;
  // Magenta comes back as the bytes 255, 0, 255, so finding them means that the view reached past
  // the island.
  camera->theCamera->background = {1, 0, 1, 1};
  const auto check = [&] {
    for (const Vector2 way : {Vector2{40, 40}, {40, -40}, {-40, -40}, {-40, 40}}) {
      for (int drag = 0; drag < 50; ++drag) Drag(way);
      // The pan after 50 drags is taken for the bound. If one more drag still moves it, the bound
      // isn't holding.
      const Vector2 atTheBounds = camera->GetCurrentPan();
      Drag(way);
      EXPECT_LT(Distance(camera->GetCurrentPan(), atTheBounds), 0.2f);
      EXPECT_LT(Distance(atTheBounds, kMiddleTile), 64);

      drawing.DrawFrame();
      const Image picture = drawing.ReadScreen();
      const std::array<uint8_t, 3> background{255, 0, 255};
      const auto& bytes = picture.bytes;
      EXPECT_TRUE(std::search(bytes.begin(), bytes.end(), background.begin(), background.end()) ==
                  bytes.end());
    }
  };
  for (const char* island : {"scenes/lumarch.low", "scenes/vorthane.low"}) {
    SCOPED_TRACE(island);
    Scene::Current().Load(Service<Assets>().Load<ObjectTemplate>(island));
    // The sky would cover the background colour and hide a gap.
    Scene::Current().Find<SkyboxTracker>()->Object().SetActive(false);
    ForEachView(90, check);
  }
}

TEST_F(IsoCameraTest, TheWheelZoomsWithinTheRangeAndTheTiltFollows) {
  const auto pitch = [&] { return EulerAngles(camera->theCamera->Object().Rotation()).x; };
  Scroll(1);
  EXPECT_NEAR(camera->CameraHeight(), 45.2f, 0.01f);
  Scroll(100);
  EXPECT_NEAR(camera->CameraHeight(), 31, 0.01f);
  EXPECT_NEAR(pitch(), 38, 0.01f);
  // The height is measured along the line of sight: at 31 and a tilt of 38 degrees the camera is
  // about 31 * sin 38 = 19 above the ground.
  EXPECT_NEAR(Distance(camera->theCamera->Object().Position(), camera->GetCameraCenterInGround()),
              31, 0.15f);
  Scroll(-100);
  EXPECT_NEAR(camera->CameraHeight(), 100, 0.01f);
  EXPECT_NEAR(pitch(), 50, 0.01f);
}

// As when somebody zooms in and taps a building at once.
TEST_F(IsoCameraTest, APanThatBeginsDuringAZoomGetsThereAndSoDoesTheZoom) {
  constexpr Vector2 kPlace{27, 18};
  input.TurnWheel(100);
  // One frame starts the zoom without finishing it, so pan and zoom overlap and neither may cancel
  // the other.
  scene.RunFrames();
  camera->SoftPanToPosition(kPlace, 0.5f);
  scene.RunSeconds(2);
  EXPECT_LT(Distance(camera->GetCurrentPan(), kPlace), 0.2f);
  EXPECT_NEAR(camera->CameraHeight(), 31, 0.01f);
}

TEST_F(IsoCameraTest, TheGroundSticksToTheHandAndAFlickGlidesOn) {
  const Vector2 way{120, -60};
  Drag(way);
  scene.RunSeconds(1);
  EXPECT_LT(Distance(PixelOf(kMiddleTile), MiddlePixel() + way), 1);

  camera->JumpTo(kMiddleTile, 50);
  Drag(way, /*flick=*/true);
  EXPECT_TRUE(camera->HasInertia());
  scene.RunSeconds(2);
  // The drag alone gives 120 pixels, so more than 240 means that the glide added at least as much
  // again.
  EXPECT_GT(PixelOf(kMiddleTile).x, MiddlePixel().x + 2 * way.x);
  EXPECT_FALSE(camera->HasInertia());
}

TEST_F(IsoCameraTest, APinchZoomsAboutItsMiddleAndGoesOnAsADrag) {
  const Vector2 between{900, 400}, ground = GroundUnder(between);
  input.Press(between - Vector2{50, 0}, 0);
  input.Press(between + Vector2{50, 0}, 1);
  scene.RunFrames();
  for (float apart = 55; apart <= 100; apart += 5) {
    input.Move(between - Vector2{apart, 0}, 0);
    input.Move(between + Vector2{apart, 0}, 1);
    scene.RunFrames();
  }
  scene.RunFrames(5);
  // The gap between the fingers doubles from 100 to 200 pixels, yet the height goes from 50 to
  // about 41 and not to 25: the zoom is gentler than the plain ratio.
  EXPECT_NEAR(camera->CameraHeight(), 41, 2);
  EXPECT_LT(Distance(GroundUnder(between), ground), 0.3f);

  input.Release(between + Vector2{100, 0}, 1);
  scene.RunFrames();
  // The finger that stays is at {800, 400}. The ground under it becomes what is held, without a
  // jump from the middle of the pinch.
  const Vector2 held = GroundUnder(between - Vector2{100, 0});
  input.Move({500, 300}, 0);
  scene.RunFrames();
  EXPECT_LT(Distance(GroundUnder({500, 300}), held), 0.2f);
}

TEST_F(IsoCameraTest, ALockAndTheInterfaceKeepTheHandOff) {
  // Starts from the same pan and height on each call, which is also why the height can be compared
  // with exactly 50 after the wheel.
  const auto moves = [&] {
    camera->JumpTo(kMiddleTile, 50);
    Drag({200, 0});
    return Distance(camera->GetCurrentPan(), kMiddleTile) > 1;
  };
  camera->draggable = false;
  EXPECT_FALSE(moves());
  Scroll(1);
  EXPECT_EQ(camera->CameraHeight(), 50);

  camera->draggable = true;
  scene.Show(R"(<sprite sprite="solid" width="2000" height="2000"><TouchArea/></sprite>)");
  EXPECT_FALSE(moves());
  Scroll(1);
  EXPECT_EQ(camera->CameraHeight(), 50);
  // The sprite still covers the screen here, so this shows that the handle's answer overrules the
  // interface.
  camera->isDraggableHandle = [] { return true; };
  EXPECT_TRUE(moves());
}

TEST_F(IsoCameraTest, ADragEndsASoftPanButNotAHardOne) {
  constexpr Vector2 kTarget{30, 25};
  // The drag falls within the pan and must leave no trace on its target or its height.
  camera->HardPanToPosition(kTarget, 1, 35);
  Drag({200, 0});
  scene.RunSeconds(1.5f);
  EXPECT_LT(Distance(camera->GetCurrentPan(), kTarget), 0.2f);
  EXPECT_EQ(camera->CameraHeight(), 35);

  camera->SoftPanToPosition(kMiddleTile, 1);
  Drag({10, 0});
  EXPECT_TRUE(camera->IsPanning());  // that was a tap
  Drag({200, 0});
  EXPECT_FALSE(camera->IsPanning());
}

TEST_F(IsoCameraTest, APanCanLeaveRoomForAMenu) {
  camera->SoftPanToPositionWithScreenOffset({30, 25}, {0, -100}, 0.2f);
  scene.RunSeconds(0.5f);
  EXPECT_LT(Distance(PixelOf({30, 25}), MiddlePixel() + Vector2{0, -100}), 2);
}

TEST_F(IsoCameraTest, AShakeShowsAndDiesAwayWhereItBegan) {
  camera->Shake(1, 1);
  // The view swings to and fro, so one sample could fall near the start; the widest of 35 frames
  // can't miss the shake.
  float widest = 0;
  for (int frame = 0; frame < 35; ++frame) {
    scene.RunFrames();
    widest = std::max(widest, Distance(camera->GetCurrentPan(), kMiddleTile));
  }
  EXPECT_GT(widest, 0.5f);
  EXPECT_LT(Distance(camera->GetCurrentPan(), kMiddleTile), 0.05f);
}

}  // namespace
}  // namespace vorn

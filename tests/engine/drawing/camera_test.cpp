/*
 * Checks the projection between world and screen, and the hooks around a camera's drawing. One
 * point is taken through a perspective, an orthographic and an explicit projection, each tried in
 * both directions and as a ray. The hooks append to a string, which shows their order.
 */
#include "engine/drawing/cameras/camera.h"

#include <gtest/gtest.h>

#include "engine/drawing/screen.h"
#include "engine/support/test_scene.h"

namespace vorn {
namespace {

TEST(Camera, ProjectsBothWaysThroughEveryLens) {
  TestScene test;
  Service<Screen>().Resize(400, 100);
  // It looks along x, and has the right half of the screen.
  Camera& camera =
      *test.Make(R"(<camera position="1 2 3" rotation="0 90 0" scale="7" fieldOfView="90"
      halfHeight="20" near="1" viewport="0.5 0 0.5 1"/>)")
           .Get<Camera>();
  const Vector3 point{11, 7, -7};  // 10 ahead, 10 to the right, 5 up
  const auto check = [&](Vector3 onScreen) {
    EXPECT_LT(Distance(camera.WorldToScreen(point), onScreen), 0.001f);
    EXPECT_LT(Distance(camera.ScreenToWorld(onScreen), point), 0.001f);
    const Ray ray = camera.RayThrough(ToVector2(onScreen));
    // Rays start on the near plane, at 1 + 1, whatever the scale of the object.
    EXPECT_NEAR(ray.origin.x, 2, 0.001f);
    EXPECT_LT(Distance(ray.At(Distance(ray.origin, point)), point), 0.001f);
  };
  // The viewport is 200 x 100 pixels from x = 200 on. At depth 10 it spans 40 x 20 units, so the
  // point is at 300 + 100 * 10 / 20 and 50 + 50 * 5 / 10.
  check({350, 75, 10});
  camera.orthographic = true;
  // With halfHeight 20 it spans 80 x 40 units: 300 + 100 * 10 / 40 and 50 + 50 * 5 / 20.
  check({325, 62.5f, 10});
  camera.projection = Matrix4::Frustum(0, 4, 0, 1, 1, 100);
  // An explicit matrix wins over orthographic, which is still set. At depth 10 it covers 0 to 40
  // and 0 to 10, hence 200 + 200 * 10 / 40 and 100 * 5 / 10.
  check({250, 50, 10});
}

TEST(Camera, HooksRunInOrderWithoutDrawingAndMayDestroyCameras) {
  TestScene test;
  std::string heard;
  std::vector<Subscription> hooks;
  std::vector<Camera*> cameras;
  for (const char* order : {"2", "3", "1"}) {
    Camera* camera = cameras.emplace_back(
        test.Make("<camera order='" + std::string(order) + "'/>").Get<Camera>());
    hooks.push_back(camera->beforeDrawing.Subscribe([&, order] { heard += order; }));
    hooks.push_back(camera->afterDrawing.Subscribe([&] { heard += ' '; }));
  }
  test.RunFrames();
  EXPECT_EQ(std::exchange(heard, ""), "1 2 3 ");
  // The camera of order 2 destroys itself and the one of order 3 from its own hook. Its second
  // hook is still heard, 3 is not, and the next frame has 1 alone.
  hooks.push_back(cameras[0]->beforeDrawing.Subscribe([&] {
    cameras[0]->Object().DestroyNow();
    cameras[1]->Object().DestroyNow();
  }));
  test.RunFrames(2);
  EXPECT_EQ(heard, "1 2 1 ");
}

}  // namespace
}  // namespace vorn

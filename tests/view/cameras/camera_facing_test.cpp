/*
 * Checks that an object turned and shifted toward the camera is shifted only for the drawing
 * itself and is back in place afterwards.
 */
#include "view/cameras/camera_facing.h"

#include <gtest/gtest.h>

#include "engine/support/test_scene.h"

namespace vorn {
namespace {

TEST(CameraFacing, AnObjectFacesTheCameraAndIsNearerOnlyWhileThatDraws) {
  TestScene test;
  SceneObject& eye = test.Make(R"(<camera main="true" position="0 10 0" rotation="60 30 0"/>)");
  SceneObject& object =
      test.Make(R"(<object><FaceToWorldCamera/><MoveTowardCamera offset="2"/></object>)");
  test.RunFrames();
  Vector3 drawnAt;
  // The position is caught just before drawing, since it can't be seen later. From the origin, an
  // offset of 2 toward the eye at height 10 gives {0, 2, 0}.
  const Subscription onDrawing =
      eye.Get<Camera>()->beforeDrawing.Subscribe([&] { drawnAt = object.Position(); });
  test.RunFrames();
  EXPECT_EQ(drawnAt, (Vector3{0, 2, 0}));
  EXPECT_EQ(object.Position(), Vector3());
  EXPECT_LT(Distance(object.Forward(), eye.Forward()), 0.001f);
}

}  // namespace
}  // namespace vorn

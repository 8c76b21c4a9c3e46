#include "view/cameras/camera_facing.h"

#include <gtest/gtest.h>

#include "engine/support/test_scene.h"
#include "records/config/entity.h"

namespace vorn {
namespace {

TEST(CameraFacing, AnObjectFacesTheCameraAndIsNearerOnlyWhileThatDraws) {
  TestScene test;
  SceneObject& eye = test.Make(R"(<camera main="true" position="0 10 0" rotation="60 30 0"/>)");
  SceneObject& object =
      test.Make(R"(<object><FaceToWorldCamera/><MoveTowardCamera offset="2"/></object>)");
  test.RunFrames();
  Vector3 drawnAt;
  const Subscription onDrawing =
      eye.Get<Camera>()->beforeDrawing.Subscribe([&] { drawnAt = object.Position(); });
  test.RunFrames();
  EXPECT_EQ(drawnAt, (Vector3{0, 2, 0}));
  EXPECT_EQ(object.Position(), Vector3());
  EXPECT_LT(Distance(object.Forward(), eye.Forward()), 0.001f);
}

TEST(CameraFacing, APortraitTakesTheTightestCameraThatFits) {
  TestScene test;
  const SceneObject& cameras = test.Make(R"(<object><EntityTemplateCameraSelector maxArea="16"/>
      <object><EntityTemplateCameraSelector maxArea="9"/></object>
      <object><EntityTemplateCameraSelector maxArea="4"/></object></object>)");
  for (const auto& [side, area] : {std::pair{1, 4}, {3, 9}, {4, 16}, {5, 0}}) {
    config::BuildingTemplate building;
    building.width = building.height = side;
    const auto* best = EntityTemplateCameraSelector::Best(cameras, building);
    EXPECT_EQ(best ? best->maxArea : 0, area);
  }
}

}  // namespace
}  // namespace vorn

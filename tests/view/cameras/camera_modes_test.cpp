/*
 * Puts the special modes of the home camera through their start, course and end. What they share
 * is a duty to hand the ordinary camera back unchanged, so a fixture remembers position and field
 * of view beforehand and IsBack() compares against them. Modes may end by a stop call, by a touch,
 * by the loss of their entity or with the world itself, and each way is tried.
 */
#include "view/cameras/camera_modes.h"

#include <gtest/gtest.h>

#include "model/context/home_world.h"
#include "sim/home/editor/world_editor.h"
#include "sim/world/world_entities.h"
#include "view/cameras/camera_presenter.h"
#include "view/cameras/iso_camera.h"
#include "view/support/world_scene.h"

namespace vorn {
namespace {

class CameraModesTest : public testing::Test {
 protected:
  CameraModesTest() {
    // Both switches are set before the home is shown, so the camera finds them on from the start.
    scene.client.tunables.TechniqueCam_Enabled = scene.client.tunables.Camera_EditCamEnabled = true;
    castle = scene.ShowHome().Entities().FindCastle();
    troop = &WorldScene::AddEntity(Data().GetTroopById("lum-vanguard-1"), {30, 20});
    camera = WorldScene::View().camera;
    camera->JumpTo({22, 22}, 50);
    // A frame has to run before home is noted, or the eye might not have reached the view just
    // asked for.
    scene.RunFrames();
    home = Eye().Position();
    fieldOfView = camera->theCamera->fieldOfView;
  }

  SceneObject& Eye() const { return camera->theCamera->Object(); }
  bool IsBack() const {
    return !camera->HasActiveSpecialCamera() && Distance(Eye().Position(), home) < 0.01f &&
           Distance(camera->GetCurrentPan(), {22, 22}) < 0.01f &&
           camera->theCamera->fieldOfView == fieldOfView;
  }
  // The default is so small a turn that it counts as a touch but hardly zooms, which keeps home
  // valid for IsBack().
  void Touch(float notches = 0.001f) {
    Service<Input>().TurnWheel(notches);
    scene.RunFrames();
  }

  // Declared first, so it is built before the entities and the camera are fetched from it and
  // outlives the pointers to them.
  WorldScene scene{
      {.moreConfig = R"(clientFeatures { id: "MoveableCanvasTroopCam" enabledNonDebug: true })"}};
  TileEntity *castle, *troop;
  IsoCamera* camera;
  Vector3 home;
  float fieldOfView;
};

TEST_F(CameraModesTest, EachGivesTheCameraBackAsItFoundIt) {
  auto* editor = WorldScene::World().FindComponent<WorldEditor>();
  const struct {
    const char* name;
    std::function<void()> start, stop;
    bool moves, endsByTouch;
  } modes[] = {
      {"technique", [&] { camera->StartFollowingEntityForTechnique(*troop); },
       [&] { camera->StopFollowingEntityForTechnique(*troop); }, false, true},
      {"edit", [&] { editor->StartEditMode(); }, [&] { editor->CancelEditMode(); }, true, false},
      {"close-up", [&] { camera->StartFollowingEntityForCanvasZoom(troop); },
       [&] { camera->StartFollowingEntityForCanvasZoom(nullptr); }, true, false},
      {"intro", [&] { camera->StartCanvasIntro(*castle); }, [] {}, true, false},
  };
  // Each mode runs twice. The first time it is stopped in the regular way and must glide back, so
  // it is still active right after stop(). The second time it is touched, which may end only the
  // technique mode, and then removed without a glide.
  for (const auto& [name, start, stop, moves, endsByTouch] : modes) {
    SCOPED_TRACE(name);
    start();
    scene.RunSeconds(0.6f);
    EXPECT_EQ(Distance(Eye().Position(), home) > 1, moves);
    // A whole notch in the midst of a mode must not leak into the ordinary camera's zoom.
    if (!endsByTouch) Touch(1);
    stop();
    EXPECT_TRUE(camera->HasActiveSpecialCamera());
    scene.RunSeconds(1.5f);
    EXPECT_TRUE(IsBack());

    start();
    scene.RunSeconds(0.6f);
    Touch();
    EXPECT_NE(camera->HasActiveSpecialCamera(), endsByTouch);
    camera->RemoveSpecialCamerasImmediately();
    scene.RunFrames(5);
    EXPECT_TRUE(IsBack());
  }
}

TEST_F(CameraModesTest, TheEditCameraLooksStraightDownAtItsBuilding) {
  camera->EditModeStarted(WorldScene::FindEntity("gold-mine"));
  scene.RunSeconds(2);
  EXPECT_LT(Eye().Forward().y, -0.999f);
  EXPECT_LT(Distance(camera->GetCurrentPan(),
                     ToVector2(WorldScene::FindEntity("gold-mine")->CenterPosition())),
            0.3f);
  camera->StartFollowingEntityForCanvasZoom(nullptr);  // is not for this mode
  scene.RunSeconds(1);
  EXPECT_TRUE(camera->HasActiveSpecialCamera());
}

TEST_F(CameraModesTest, TheCloseUpSwingsRoundItsTroopAndEndsWithIt) {
  // The close-up begins on the castle and is then handed to the troop, so a change of target is
  // covered too.
  camera->StartFollowingEntityForCanvasZoom(castle);
  scene.RunSeconds(1);
  camera->StartFollowingEntityForCanvasZoom(troop);
  Service<Input>().Press({600, 300});
  scene.RunSeconds(4);
  const auto aside = [&] {
    // The offset from troop to eye with its height taken out, which leaves the side the camera
    // looks from.
    return Scaled(Eye().Position() - troop->ProjectedViewPosition(), {1, 0, 1});
  };
  EXPECT_LT(Angle(aside(), {1, 0, -1}), 8);
  EXPECT_LT(Magnitude(aside()), 10);

  // A drag of 112 pixels swings the camera a quarter turn, from {1, 0, -1} to {-1, 0, -1}.
  Service<Input>().Move({712, 300});
  scene.RunSeconds(2);
  EXPECT_LT(Angle(aside(), {-1, 0, -1}), 8);

  Service<Input>().Release({712, 300});
  troop->Remove();
  scene.RunFrames(2);
  EXPECT_TRUE(IsBack());
}

TEST_F(CameraModesTest, TheIntroLandsOverTheCastleWithoutAJolt) {
  CameraPresenter().PlayBaseIntro(*castle, {}, /*raisedBy=*/6);
  Vector3 last, lastForward;
  // The frame runs before the mode is asked about. When the loop ends, the eye is already in its
  // first ordinary frame while last and lastForward still hold the final frame of the intro, so
  // the checks below measure the step between them.
  while (scene.RunFrames(), camera->HasActiveSpecialCamera()) {
    const Vector3 pixel = camera->theCamera->WorldToScreen(castle->ViewPosition());
    EXPECT_NEAR(pixel.x, 640, 128);
    EXPECT_NEAR(pixel.y, 360, 104);
    last = Eye().Position();
    lastForward = Eye().Forward();
  }
  EXPECT_LT(Distance(Eye().Position(), last), 0.3f);
  EXPECT_LT(Angle(Eye().Forward(), lastForward), 0.2f);
  EXPECT_LT(Distance(camera->GetCurrentPan(), ToVector2(castle->CenterPosition())), 0.01f);
  EXPECT_FLOAT_EQ(camera->CameraHeight(), 49.6f);
}

TEST_F(CameraModesTest, AModeEndsWithItsWorldAndLeavesNothingBehind) {
  const size_t roots = Scene::Current().Roots().size();
  camera->StartCanvasIntro(*castle);
  scene.RunFrames(5);
  EXPECT_EQ(Scene::Current().Roots().size(), roots + 1);
  User().SetWorld(nullptr);
  EXPECT_FALSE(camera->HasActiveSpecialCamera());
  // The mode is over at once, but the object it added to the roots is counted only after a frame,
  // which its removal may need.
  scene.RunFrames();
  EXPECT_EQ(Scene::Current().Roots().size(), roots);
}

}  // namespace
}  // namespace vorn

// What the camera does of its own accord in a battle: it is recorded, and shows the arrivals.

#include <gtest/gtest.h>

#include "engine/input/input.h"
#include "records/config/combat.h"
#include "sim/battle/battle_director.h"
#include "sim/battle/inputs/input_provider.h"
#include "sim/battle/inputs/input_recorder.h"
#include "sim/battle/setups/world_setup.h"
#include "sim/battle/world_attacker_state.h"
#include "sim/world/entity/entity_position.h"
#include "ui/curtain/transition.h"
#include "view/cameras/camera_presenter.h"
#include "view/cameras/camera_tracker.h"
#include "view/cameras/combiner_camera.h"
#include "view/cameras/iso_camera.h"
#include "view/cameras/shuttle_cinematic.h"
#include "view/support/world_scene.h"

namespace vorn {
namespace {

// Looked up afresh on each call, since the camera belongs to the view shown at present. A world
// must be on show already.
IsoCamera& BattleCamera() {
  return *WorldScene::View().camera;
}

// Exports the recording into a replay of its own and drops the inputs that carry no camera, such
// as deployments. What is left keeps its order.
std::vector<model::PlayerInputTO> RecordedMoves(const TileWorld& world) {
  model::BattleReplayTO replay;
  world.FindComponent<InputRecorder>()->PopulateToTO(replay);
  std::erase_if(replay.inputs, [](const auto& input) { return !input.camera; });
  return replay.inputs;
}

TEST(CameraTracker, RecordsWhereTheAttackerBeganAndEachMoveUpToItsLimit) {
  WorldScene scene;
  TileWorld& world = scene.ShowAttack();
  world.Add<CameraTracker>().OnPromotedToPrimaryWorld();
  BattleCamera().JumpTo({20, 21}, 40);
  scene.RunSeconds(1);
  EXPECT_TRUE(RecordedMoves(world).empty());  // or looking around would start the battle

  world.BattleDirector()->DebugStart();
  scene.RunSeconds(3);
  // Half a unit sideways and half a unit of height stay below what counts as a move, so this adds
  // no entry to the two expected below.
  BattleCamera().JumpTo({20.5f, 21.5f}, 40.5f);  // is too little
  scene.RunSeconds(2);
  // Noted before the jump, so that the recorded tick can be held against it. One tick of
  // difference is allowed.
  const uint32_t movedAt = world.TickNumber();
  BattleCamera().JumpTo({20.5f, 21.5f}, 45);
  scene.RunSeconds(2);

  const auto moves = RecordedMoves(world);
  ASSERT_EQ(moves.size(), 2);
  EXPECT_NEAR(moves[0].camera->x, 20, 0.01f);
  EXPECT_NEAR(moves[0].camera->y, 21, 0.01f);
  // The first entry is the view the attacker began with, not a movement, and lasts a single tick.
  EXPECT_EQ(moves[0].camera->tickCount, 1);
  EXPECT_EQ(moves[1].camera->fov, 45);
  EXPECT_NEAR(moves[1].tickNumber, movedAt, 1);

  // Each jump changes the height by at least 5 and is given time to be recorded. The loop has to
  // offer more moves than the limit admits, so a larger MAX_COMMITS may need more rounds. The
  // opening view comes on top of the limit, hence the 1 in the sum.
  for (int i = 0; i < 55; ++i) {
    BattleCamera().JumpTo({20, 21}, i % 2 ? 40 : 50);
    scene.RunSeconds(1.3f);
  }
  EXPECT_EQ(RecordedMoves(world).size(), 1 + CameraTracker::MAX_COMMITS);
}

TEST(CameraPresenter, AnIntroBeginsOverItsTargetAndARecordingCannotBreakTheCamera) {
  WorldScene scene;
  scene.ShowAttack();
  CameraPresenter presenter;
  presenter.PlayCameraIntro({{20, 25}, 0.25f, 0.5f, 1, /*lowestHeight=*/20});
  // Checked before any frame runs: the intro must set its starting view at once, or a frame of the
  // old one would be seen.
  EXPECT_LT(Distance(BattleCamera().GetCurrentPan(), {20, 25}), 0.01f);
  EXPECT_EQ(BattleCamera().CameraHeight(), 40);
  scene.RunSeconds(1.2f);
  EXPECT_EQ(BattleCamera().CameraHeight(), 60);

  // A height below the range is raised to minZoom. The second call has a NaN in it and must be
  // dropped whole: neither its 20 nor its height of 50 may show afterwards.
  presenter.PlaceCamera({25, 20}, -5);
  presenter.PlaceCamera({NAN, 20}, 50);
  scene.RunFrames();
  EXPECT_LT(Distance(BattleCamera().GetCurrentPan(), {25, 20}), 0.01f);
  EXPECT_EQ(BattleCamera().CameraHeight(), BattleCamera().minZoom);
}

// Starts each test with the camera task just begun, so the slow flight to the giant is still
// ahead. The view at {30, 15} and height 30 is set before that, because it is the one the camera
// has to go back to.
class CombinerCameraTest : public testing::Test {
 protected:
  CombinerCameraTest() {
    scene.ShowAttack();
    giant = WorldScene::FindEntity("castle");  // the camera asks only where it is
    BattleCamera().JumpTo({30, 15}, 30);
    combinerCamera = &SceneObject::Create("controls").Add<CombinerCamera>();
    combinerCamera->StartCameraTask(*giant);
  }

  // Only tells that the troop has fallen. The entity itself stays in the world, so giant remains
  // valid.
  void Kill() { WorldScene::World().AttackerState()->combinerTroopKilled.Raise(*giant); }
  float DistanceFromGiant() const {
    // The camera comes to rest at this offset from the giant's centre, so a distance near 0 means
    // that it has arrived.
    return Distance(BattleCamera().GetCurrentPan(),
                    ToVector2(giant->CenterPosition()) + Vector2{-3, 3});
  }

  // Declared first so that it is destroyed last; the two pointers below refer to things that live
  // in it.
  WorldScene scene;
  TileEntity* giant;
  CombinerCamera* combinerCamera;
};

TEST_F(CombinerCameraTest, FliesOverInSlowMotionFollowsAndGoesBack) {
  EXPECT_EQ(WorldScene::View().GetTickRate(), 0.5f);
  // Normal speed marks the end of the flight. The tests that need the following phase wait for
  // this and not for a fixed time.
  scene.RunUntil([] { return WorldScene::View().GetTickRate() == 1; }, 7);
  EXPECT_LT(DistanceFromGiant(), 0.2f);
  EXPECT_EQ(BattleCamera().CameraHeight(), 40);

  giant->Position().Translate({4, 0, 0});
  scene.RunSeconds(4);
  EXPECT_LT(DistanceFromGiant(), 0.3f);
  // The tilt belongs to the following phase only. It must be exactly 0 again once the camera is
  // back.
  EXPECT_LT(BattleCamera().heightRotationShift, -4);

  Kill();
  scene.RunSeconds(3);
  EXPECT_LT(Distance(BattleCamera().GetCurrentPan(), {30, 15}), 0.2f);
  EXPECT_EQ(BattleCamera().CameraHeight(), 30);
  EXPECT_EQ(BattleCamera().heightRotationShift, 0);
}

TEST_F(CombinerCameraTest, AZoomArrivesWhileItFollows) {
  scene.RunUntil([] { return WorldScene::View().GetTickRate() == 1; }, 7);
  scene.RunFrames(10);
  // A hundred notches either way overshoot on purpose, so the zoom ends at its limits of 100 and
  // 23. The giant must stay in view all the while.
  for (const auto& [notches, height] : {std::pair{-100, 100}, {100, 23}}) {
    Service<Input>().TurnWheel(notches);
    scene.RunSeconds(3);
    EXPECT_NEAR(BattleCamera().CameraHeight(), height, 0.01f);
    EXPECT_LT(DistanceFromGiant(), 1.5f);  // from far off the bounds let it no nearer
  }
  combinerCamera->ResumeCameraTask(*giant);  // zooms and follows at once
  scene.RunSeconds(3);
  EXPECT_EQ(BattleCamera().CameraHeight(), 40);
  EXPECT_LT(DistanceFromGiant(), 0.5f);
}

TEST_F(CombinerCameraTest, ADragLeavesTheViewToThePlayer) {
  scene.RunUntil([] { return WorldScene::View().GetTickRate() == 1; }, 7);
  scene.RunFrames(10);
  Input& input = Service<Input>();
  input.Press({640, 360});
  // Press, move and release get frames of their own, so the camera sees a drag of 200 pixels and
  // not just its end.
  scene.RunFrames();
  input.Move({440, 360});
  scene.RunFrames(2);
  input.Release({440, 360});
  scene.RunSeconds(1);
  EXPECT_GT(DistanceFromGiant(), 4);

  const SceneObject& eye = BattleCamera().theCamera->Object();
  const Vector3 chosen = eye.Position();
  // Once the player has chosen a view, the fall of the giant must not pull the camera back to
  // where it was at first.
  Kill();
  scene.RunSeconds(3);
  EXPECT_LT(Distance(eye.Position(), chosen), 0.2f);
}

TEST_F(CombinerCameraTest, AFallDuringTheIntroEndsThat) {
  combinerCamera->CheckState();
  scene.RunFrames(2);
  EXPECT_TRUE(BattleCamera().IsPanning());
  Kill();
  // No frame has run since the fall: slow motion must end at once, even though the flight was cut
  // short.
  EXPECT_EQ(WorldScene::View().GetTickRate(), 1);
  scene.RunSeconds(5);
  EXPECT_LT(Distance(BattleCamera().GetCurrentPan(), {30, 15}), 0.2f);
}

TEST_F(CombinerCameraTest, WidensForATechniqueOnlyIfItsRangeNeedsThat) {
  config::TechniqueTemplate technique;
  // Range 14 widens the view from 30 to 35. Range 10 fits already, so the height must stay and not
  // shrink.
  for (const auto& [range, height] : {std::pair{14.0f, 35.0f}, {10.0f, 30.0f}}) {
    technique.techniqueRange = range;
    combinerCamera->OnTechniqueButton(&technique);
    scene.RunSeconds(0.55f);
    EXPECT_EQ(BattleCamera().CameraHeight(), height);
    // Null means that the button was let go, which gives back the former height.
    combinerCamera->OnTechniqueButton(nullptr);
    scene.RunSeconds(0.55f);
    EXPECT_EQ(BattleCamera().CameraHeight(), 30);
  }
}

TEST(ShuttleCinematic, WaitsForTheCurtainLandsAndLeavesWithTheLastTroop) {
  WorldScene scene;
  // The curtain is held before the world is shown, so the shuttle finds it closed. After four
  // seconds it must still be entering.
  Transition::Lock curtain = Transition::Show(TransitionType::Default);
  TileWorld& world = scene.ShowAttack();
  // The handle turns false when the cinematic is destroyed, which lets the last wait below notice
  // that without touching a dead object.
  const Handle<ShuttleCinematic> cinematic = Scene::Current().Find<ShuttleCinematic>();
  ASSERT_TRUE(cinematic);
  scene.RunSeconds(4);
  EXPECT_TRUE(WorldScene::View().IsShuttleEntering());

  curtain.Release();
  scene.RunUntil([] { return !WorldScene::View().IsShuttleEntering(); }, 4);
  scene.RunSeconds(4);
  EXPECT_NEAR(cinematic->Object().Position().y, 0, 0.05f);

  // One of each troop is sent out at the same spot. The shuttle has no reason to stay once none
  // are left.
  for (const config::TroopTemplate* troop : world.Setup().GetTroops()) {
    world.InputProvider()->AddTroopDeploy(46, 5, *troop, 1);
  }
  scene.RunUntil([&] { return !cinematic; }, 5);
}

TEST(ShuttleCinematic, EndsWithItsWorld) {
  WorldScene scene;
  TileWorld& world = scene.ShowAttack();
  ASSERT_TRUE(Scene::Current().Find<ShuttleCinematic>());
  // The cinematic must go with this call, without waiting for a frame.
  world.End();
  EXPECT_FALSE(Scene::Current().Find<ShuttleCinematic>());
}

}  // namespace
}  // namespace vorn

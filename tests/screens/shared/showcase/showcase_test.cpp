/*
 * Tests how troops, combiners, buildings and power cores are shown in 3D. A place is asked for an
 * entity and loads its model over the next frames, so most checks come after RunFrames or
 * RunSeconds and then look at the place's child, its form, its material or the events that it
 * raised. Stages hold several places and a camera for them, exist once per view class, and can be
 * tied to a dialog that ends them. The camera tests move one camera by keyframes and by drags,
 * wheel and fingers.
 */
#include <gtest/gtest.h>

#include "config/entities/combiners.h"
#include "config/game_data.h"
#include "engine/drawing/cameras/camera.h"
#include "engine/drawing/renderers/mesh_renderer.h"
#include "engine/drawing/screen.h"
#include "engine/scene/scene_object_utils.h"
#include "foundation/text/color_text.h"
#include "model/profile/player_faction.h"
#include "model/profile/user_profile.h"
#include "records/config/entity.h"
#include "records/config/game.h"
#include "records/config/ui.h"
#include "records/record.h"
#include "screens/shared/showcase/camera_keyframe.h"
#include "screens/shared/showcase/power_core_3d_object.h"
#include "screens/shared/showcase/troop_3d_container.h"
#include "screens/shared/showcase/troop_select_view.h"
#include "screens/shared/showcase/view_rotater.h"
#include "session/session.h"
#include "ui/buttons/button_symbol.h"
#include "ui/dialogs/basic_dialog.h"
#include "ui/dialogs/qv_base_dialog.h"
#include "ui/support/ui_scene.h"
#include "view/travel/scene_transitions.h"
#include "view/troops/troop_view_component.h"

namespace vorn {
namespace {

class Showcase : public testing::Test, public UiScene {
 protected:
  static const config::TroopTemplate* Troop(std::string_view id) { return Data().GetTroopById(id); }

  Troop3DContainer& AddPlace() { return SceneObject::Create("place").Add<Troop3DContainer>(); }
  // Of the one model that it shows; null for none.
  static TroopViewComponent* ViewIn(const Troop3DContainer& place) {
    const auto& models = place.Object().Children();
    // ASSERT_LE can't be used here, since a fatal assertion needs a function that returns void. A
    // second model is reported as a failure and the first is still returned.
    EXPECT_LE(models.size(), 1u);
    return models.empty() ? nullptr : models.front()->Get<TroopViewComponent>();
  }
};

TEST_F(Showcase, OnlyTheLastTroopThatWasAskedForAppears) {
  Troop3DContainer& place = AddPlace();
  EXPECT_TRUE(place.SetupTroop(Troop("lum-vanguard-1")));
  EXPECT_TRUE(place.SetupTroop(Troop("lum-beacon-1"), {.instant = true}));
  // Asking for the same troop again returns false although lowDetail differs, and the model on its
  // way is kept. A change of locked, further down, does make a new model.
  EXPECT_FALSE(place.SetupTroop(Troop("lum-beacon-1"), {.lowDetail = true}));
  RunFrames(20);
  // A Handle goes null when its object is destroyed, so the checks below can tell a model that is
  // switched off from one that is gone.
  const Handle<TroopViewComponent> beacon = ViewIn(place);
  ASSERT_TRUE(beacon);

  EXPECT_TRUE(place.SetupTroop(Troop("lum-beacon-1"), {.locked = true}));
  EXPECT_FALSE(beacon->Object().IsActive()) << "not even for one more frame";
  RunFrames(20);
  EXPECT_FALSE(beacon);
  EXPECT_TRUE(ViewIn(place));

  place.SetupTroop(Troop("lum-vanguard-1"));
  // Null empties the place and also calls off the vanguard, who was asked for just before and has
  // had no frame to load in.
  place.SetupTroop(nullptr);
  RunFrames(20);
  EXPECT_FALSE(ViewIn(place));
  EXPECT_FALSE(place.HasTroop());
}

TEST_F(Showcase, ATapChangesTheFormUnlessAScreenWantsIt) {
  Troop3DContainer& place = AddPlace();
  place.SetupTroop(Troop("lum-vanguard-1"), {.instant = true});
  RunFrames(2);
  // Each round starts from the form in which the last one ended: the first goes from Main to Alt1,
  // the second back. If the tap in the middle of a change counted, a round could end in the form
  // it began with.
  for (const TroopForm form : {TroopForm::Alt1, TroopForm::Main}) {
    place.HandleTap();
    RunFrames(3);
    place.HandleTap();  // while it is changing, which doesn't count
    RunSeconds(1.5f);
    EXPECT_EQ(ViewIn(place)->Form(), form);
  }
  int taps = 0;
  // An intercept takes the tap instead of the troop, so the count rises and the form stays Main,
  // as the loop left it.
  place.tapIntercept = [&taps] { ++taps; };
  place.HandleTap();
  RunSeconds(1.5f);
  EXPECT_EQ(taps, 1);
  EXPECT_EQ(ViewIn(place)->Form(), TroopForm::Main);
}

TEST_F(Showcase, OneWhoIsToldToChangesHisFormOnceHeIsFreeTo) {
  Troop3DContainer& place = AddPlace();
  // The place is still empty here, and has to answer without a troop.
  EXPECT_FALSE(place.IsTransforming());
  place.SetupTroop(Troop("lum-vanguard-1"), {.instant = true});
  RunFrames(2);
  EXPECT_TRUE(place.CanChangeForm());
  EXPECT_EQ(place.NumAltForms(), 1);
  std::vector<TroopForm> forms;
  TroopViewComponent& shown = *place.GetTroop();
  // The form is read as each change is announced, so the list keeps the order in which the forms
  // came and not just the last one.
  const Subscription onChanged =
      shown.subviewChanged.Subscribe([&] { forms.push_back(shown.Form()); });
  place.SetChangeFormState(TroopForm::Alt1);
  RunFrames(3);
  EXPECT_TRUE(place.IsTransforming());
  // Main is asked for while the change to Alt1 still runs. Unlike a tap it isn't dropped but
  // carried out afterwards, so the list ends up as Alt1, Main.
  place.SetChangeFormState(TroopForm::Main);
  RunSeconds(2);
  EXPECT_EQ(forms, (std::vector{TroopForm::Alt1, TroopForm::Main}));
}

TEST(TroopOnTheBridge, DrivesInAndStandsUp) {
  // Only lum-vanguard is given Alt1 to arrive in, so the loop below sees both cases with the same
  // options: one who has to change and one who is in Main by the first check.
  UiScene scene({.editConfig = [](config::GameConfig& game) {
    for (config::TroopIdentityTemplate& identity : game.troopIdentities) {
      if (identity.id == "lum-vanguard") identity.formToAppearAsInSpaceBridge = TroopForm::Alt1;
    }
  }});
  auto& place = SceneObject::Create("place").Add<Troop3DContainer>();
  // A place without a troop still gives a centre, 1.5 above its origin. Once a troop stands there
  // it is measured at about 1.
  EXPECT_EQ(place.GetBodyCentre(), (Vector3{0, 1.5f, 0}));
  for (const auto& [id, form] :
       {std::pair{"lum-vanguard-1", TroopForm::Alt1}, {"lum-beacon-1", TroopForm::Main}}) {
    place.SetupTroop(Data().GetTroopById(id), {.instant = true, .transformFromAlt = true});
    // After one second the vanguard is still in the form he arrived in, and three seconds later he
    // has to be in Main.
    scene.RunSeconds(1);
    EXPECT_EQ(place.GetTroop()->Form(), form);
    scene.RunSeconds(3);
    EXPECT_EQ(place.GetTroop()->Form(), TroopForm::Main);
    EXPECT_NEAR(place.GetBodyCentre().y, 1, 0.3f);
  }
}

TEST_F(Showcase, APlaceTellsWhenItsModelIsThereOrNeverWillBe) {
  Troop3DContainer& place = AddPlace();
  int told = 0;
  // troopLoaded announces that loading is over, not that it went well: the count reaches 1 with
  // the giant and 2 with the model that never comes, where IsLoaded is false.
  const Subscription onLoaded = place.troopLoaded.Subscribe([&told] { ++told; });
  const auto& giant =
      *GetLowestLevelTemplate(Data(), *Data().GetCombinerIdentityById("lum-zenith"));
  // This copy loses its combiner id and is linked again before its setup, so that no model can be
  // found for it.
  config::CombinerLevelTemplate lost = giant;
  lost.combiner_id.clear();
  place.Setup(std::make_shared<CombinerEntity3DView>(giant));
  EXPECT_EQ(told, 0);
  RunFrames(3);
  EXPECT_EQ(told, 1);
  EXPECT_TRUE(place.IsLoaded());
  EXPECT_TRUE(place.GetTroop()->IsCombiner());
  veskel::Link(lost, Data().Root());
  place.Setup(std::make_shared<CombinerEntity3DView>(lost));
  RunFrames(3);
  EXPECT_EQ(told, 2);
  EXPECT_FALSE(place.IsLoaded());

  // No frames run between the two levels. Each is taken as something new to show, so Setup returns
  // true both times.
  for (const char* id : {"mortar-1", "mortar-3"}) {
    EXPECT_TRUE(place.Setup(std::make_shared<BuildingEntity3DView>(*Data().GetBuildingById(id),
                                                                   User().Faction().Faction())));
  }
}

// The look of the old core lasts until the new one has gone in. That hangs on the robot by then,
// and isn't painted with him.
TEST(TroopWithACore, ChangesHisLookAsTheNewOneGoesIn) {
  // Only the mentor core is given the hologram material for its troop, so the name of the body's
  // shader tells whose look he wears.
  UiScene scene({.editConfig = [](config::GameConfig& game) {
    for (config::PowerCoreTemplate& core : game.powerCores) {
      if (core.id == "mentor") core.LOD0TroopMaterial_id = "hologram";
    }
  }});
  auto& shown = SceneObject::Create("place").Add<Troop3DContainer>();
  // previousCore dresses the body from the start, although no new core has been attached yet.
  shown.SetupTroop(
      Data().GetTroopById("lum-vanguard-1"),
      {.instant = true, .receivesCore = true, .previousCore = Data().GetPowerCoreById("mentor")});
  // The material is looked up afresh at each call, because the body gets another one in the course
  // of the test.
  const auto shaderOfBody = [&] {
    return shown.GetTroop()
        ->MainSubView()
        ->Object()
        .Get<MeshRenderer>()
        ->SharedMaterial()
        ->shader->Name();
  };
  EXPECT_EQ(shaderOfBody(), "shaders/hologram");

  shown.SetPowerCoreAttachments(*Data().GetPowerCoreById("whetstone"));
  SceneObject* socket = shown.GetAttachmentSocket("core");
  ASSERT_TRUE(socket);
  // The new core hangs in the socket as an object of its own. The handle shows at the end that it
  // is gone.
  const Handle<PowerCore3DObject> core = socket->GetInChildren<PowerCore3DObject>();
  ASSERT_TRUE(core);
  std::vector<PowerCoreAnimationEventType> heard;
  const Subscription onEvent = shown.powerCoreAnimationEvent.Subscribe(
      [&heard](PowerCoreAnimationEventType event) { heard.push_back(event); });
  // The model raises its events as plain names. "step" has nothing to do with the core and mustn't
  // be passed on, so three names raised make two events heard.
  for (const char* event : {"CoreRaised", "step", "CoreRemoved"}) {
    shown.GetTroop()->animationEvent.Raise(event);
  }
  // After CoreRemoved and one frame the body has the look of whetstone, which is the plain lit
  // shader, and the core's model is gone.
  scene.RunFrames();
  EXPECT_EQ(heard, (std::vector{PowerCoreAnimationEventType::CoreRaised,
                                PowerCoreAnimationEventType::CoreRemoved}));
  EXPECT_EQ(shaderOfBody(), "shaders/lit");
  EXPECT_FALSE(core);
}

// ---- Stages ----

TEST_F(Showcase, AStageGivesWayToTheNextAndEndsWithItsDialog) {
  const ObjectTemplate& stage = Service<Assets>().Load<ObjectTemplate>("showcase/squad");
  QVBaseDialog& dialog =
      *ShowDialog("<widget><QVBaseDialog/><Panel/></widget>").Get<QVBaseDialog>();
  RunFrames(2);
  BattleSetupTroopSelectView::Ensure(stage);
  const Handle<BattleSetupTroopSelectView> first = BattleSetupTroopSelectView::Instance();
  // The first two calls name no dialog and share one stage. The third names one and gets a stage
  // of its own, and the old one is gone two frames later.
  BattleSetupTroopSelectView::Ensure(&config::UIConfig::TroopSelectViewPrefab);
  EXPECT_EQ(BattleSetupTroopSelectView::Instance(), first.Get());
  BattleSetupTroopSelectView::Ensure(stage, &dialog);
  const Handle<BattleSetupTroopSelectView> second = BattleSetupTroopSelectView::Instance();
  RunFrames(2);
  EXPECT_FALSE(first);
  ASSERT_TRUE(second);

  // The slots count from left to right, and each number of them has its camera.
  for (const int32_t count : {3, 6}) {
    second->ClearSelectedCamera();
    second->SetUp(count);
    const Camera& camera = *second->GetCamera();
    // Of all the stage's cameras just the chosen one may be on, whichever number of slots was set
    // up before.
    for (const Camera* each : second->GetCameras()) {
      EXPECT_EQ(each->IsActiveAndEnabled(), each == &camera);
    }
    // Viewport x runs from 0 at the left edge to 1 at the right. Starting from 0 and asking for
    // more each time proves the order and also that no slot is off the screen.
    float x = 0;
    const auto places = second->GetActiveTroopContainers();
    EXPECT_EQ(std::ssize(places), count);
    for (const Troop3DContainer* place : places) {
      const Vector3 seen = camera.WorldToViewport(place->Object().Position());
      EXPECT_GT(seen.x, x);
      EXPECT_LT(seen.x, 1);
      x = seen.x;
    }
  }

  // A tap on the screen reaches the troop that is seen there.
  SceneObject& screen = Show(R"(<widget place="fill"><TouchArea/><ButtonSymbol/></widget>)");
  screen.Get<ButtonSymbol>()->AddOnClick(*second, [&] { second->HandleTap(); });
  std::vector<Troop3DContainer*> tapped;
  const auto places = second->GetActiveTroopContainers();
  RunFrames();
  for (Troop3DContainer* place : places) {
    // The loop variable is captured by value, since the intercept runs after its round of the loop
    // may be over. The list is captured by reference, so that all of them write to the same one.
    place->tapIntercept = [&tapped, place] { tapped.push_back(place); };
    // A place's position is at the troop's feet, so the tap is aimed 1.2 higher, at the body.
    const Vector3 chest = place->Object().Position() + Vector3{0, 1.2f, 0};
    const Vector3 seen = second->GetCamera()->WorldToViewport(chest);
    // Viewport coordinates start at a corner and the hand's at the middle of the screen: a seen.x
    // of 0.75 on a width of 1000 becomes 250.
    hand.Tap(screen, {(seen.x - 0.5f) * ui.Width(), (seen.y - 0.5f) * ui.Height()});
  }
  EXPECT_EQ(tapped, places);

  dialog.Close();
  RunSeconds(1);
  EXPECT_FALSE(BattleSetupTroopSelectView::Instance());
}

// The one below is back while the upper one's dialog still fades out.
TEST(StageOverAnother, HidesItAndMakesWayAsItsDialogCloses) {
  UiScene scene({}, [](Session& session) { session.Keep<SceneTransitions>(session); });
  const auto open = [&]() -> QVBaseDialog& {
    return *scene.ShowDialog("<widget><QVBaseDialog/><Panel/></widget>").Get<QVBaseDialog>();
  };
  // The background is the veil behind dialogs. It is off while a stage belongs to the top dialog,
  // and on while a plain dialog lies over it.
  const auto isVeiled = [&] { return scene.Object("background").IsActive(); };
  BattleSetupTroopSelectView::Ensure(&config::UIConfig::TroopSelectViewPrefab, &open());
  const SceneObject& squad = BattleSetupTroopSelectView::Instance()->Object();
  QVBaseDialog& result = open();
  TroopSelectView::Ensure(&config::UIConfig::postBattleTroopView, &result);
  const Handle<SceneObject> above = &TroopSelectView::Instance()->Object();
  scene.RunFrames(2);
  // The lower stage is switched off but not destroyed, since it has to come back when the upper
  // one goes.
  EXPECT_FALSE(squad.IsActive());
  EXPECT_FALSE(isVeiled());

  BasicDialog::Show("One that wants to be read.");
  scene.RunFrames(2);
  EXPECT_TRUE(isVeiled());
  scene.ui.CloseCurrentDialog();
  scene.RunSeconds(1);
  EXPECT_FALSE(isVeiled());

  result.Close();
  // No frame has run since the close. The upper stage may be destroyed or merely off by now, but
  // the squad has to be on already.
  EXPECT_FALSE(above && above->IsActive());
  EXPECT_TRUE(squad.IsActive());
  // The second look, after the fade, makes sure that the end of the upper dialog doesn't hide the
  // squad again.
  scene.RunSeconds(1);
  EXPECT_TRUE(squad.IsActive());
  EXPECT_FALSE(isVeiled());
}

TEST_F(Showcase, AStageThatIsLetGoOutlivesItsDialog) {
  QVBaseDialog& dialog = *ShowDialog("<widget><QVBaseDialog/></widget>").Get<QVBaseDialog>();
  TroopSelectView::Ensure(&config::UIConfig::postBattleTroopView, &dialog);
  // This cuts the tie to the dialog, so closing that no longer ends the stage. From here on it
  // stays until DestroyInstance is called.
  TroopSelectView::Instance()->RemoveDialogHandle();
  dialog.Close();
  RunSeconds(1);
  EXPECT_TRUE(TroopSelectView::Instance());
  TroopSelectView::DestroyInstance();
  EXPECT_FALSE(TroopSelectView::Instance());
}

// ---- Cameras ----

TEST_F(Showcase, ACameraKeepsItsWidthWhereverKeyframesTakeIt) {
  // The stage is both moved and turned, so a keyframe that confused local with world positions
  // would miss the marker.
  const SceneObject& stage = Make(R"(<object position="5 0 0" rotation="0 90 0">
      <camera name="live" fieldOfView="30"><KeepsWidth/></camera>
      <camera name="marker" position="0 1 -8" rotation="10 0 0" fieldOfView="24"/></object>)");
  Camera& live = *stage.FindChild("live")->Get<Camera>();
  const SceneObject& marker = *stage.FindChild("marker");
  // The marker lends its position, rotation and field of view, and is off afterwards, so that it
  // doesn't draw as a second camera.
  CameraKeyframe::Capture(*marker.Get<Camera>()).SetOn(live, CameraKeyframe::kTweenSeconds);
  EXPECT_FALSE(marker.IsActive());
  EXPECT_TRUE(CameraKeyframe::IsMoving(live));
  RunSeconds(1);
  EXPECT_FALSE(CameraKeyframe::IsMoving(live));
  EXPECT_LT(Distance(live.Object().Position(), marker.Position()), 1e-4f);

  // A point on the left edge, 8 units ahead, is noted in world space before the screen becomes
  // 4:3. It must then be seen at the same spot with the field of view still at 24, so the width
  // isn't kept by changing that angle.
  const Vector3 atTheEdge = live.ViewportToWorld({0, 0.3f, 8});
  SetScreen(960, 720);
  RunFrames();
  const Vector3 seen = live.WorldToViewport(atTheEdge);
  EXPECT_NEAR(seen.x, 0, 1e-3f);
  EXPECT_NEAR(seen.y, 0.3f, 1e-3f);
  EXPECT_FLOAT_EQ(live.fieldOfView, 24);
}

// About a box whose middle is at (2, 1, 3).
class LookingAround : public Showcase {
 protected:
  LookingAround() {
    // With captureDistance the rotater takes the distance at which it finds the camera, from z -3
    // to z 3 and so 6, instead of the initial 5. The limits of 4 and 8 still hold.
    rotater.Setup(camera, box, {.initial = 5, .min = 4, .max = 8}, /*captureDistance=*/true);
    RunFrames(2);
  }
  void Drag(Vector2 units) {
    hand.MoveTo(area);
    hand.Press();
    hand.MoveBy(units, 10);
    hand.Release();
    RunSeconds(0.5f);
  }
  float DistanceNow() const { return Distance(camera.Object().Position(), {2, 1, 3}); }
  Vector3 Seen() const { return camera.WorldToViewport({2, 1, 3}); }

  // These members are made in the order written and before the constructor's body, which needs
  // them all. rotater is taken from area and so has to stay below it.
  SceneObject& box = Make(R"(<model position="2 0 3"><block size="1 2 1"/></model>)");
  Camera& camera = *Make(R"(<camera position="2 1 -3"/>)").Get<Camera>();
  SceneObject& area = Show(R"(<widget place="fill"><ViewRotater/></widget>)");
  ViewRotater& rotater = *area.Get<ViewRotater>();
};

TEST_F(LookingAround, ADragTurnsTheCameraAboutTheModel) {
  int starts = 0, stops = 0;
  const Subscription onStart = rotater.dragStarted.Subscribe([&starts] { ++starts; });
  const Subscription onStop = rotater.dragStopped.Subscribe([&stops] { ++stops; });
  Drag({200, 0});
  EXPECT_EQ(starts, 1);
  EXPECT_EQ(stops, 1);
  const Vector3 position = camera.Object().Position();
  // A drag of 200 units turns the camera by about 78 degrees. On a circle of radius 6 that takes x
  // from 2 to 2 - 5.87, which is -3.87.
  EXPECT_NEAR(position.x, 2 - 6 * std::sin(78 / kDegreesInRadian), 0.15f);
  EXPECT_NEAR(DistanceNow(), 6, 0.05f);
  // The middle of the box is still at the centre of the view and 6 units deep, so the camera has
  // turned to face it on its way round.
  EXPECT_LT(Distance(Seen(), {0.5f, 0.5f, 6}), 0.05f);
  RunSeconds(2);
  EXPECT_NE(camera.Object().Position(), position);  // it drifts on

  for (const float down : {-600.0f, 600.0f}) {
    Drag({0, down});
    EXPECT_GE(camera.Object().Position().y, Tunables().TeamScreen_minimumCameraY - 1e-3f);
    // Straight above the box the camera would be at 1 + DistanceNow(). Staying below that means it
    // never quite looks straight down, however far the drag goes.
    EXPECT_LT(camera.Object().Position().y, 1 + DistanceNow());
    EXPECT_NEAR(Seen().x, 0.5f, 0.01f);
  }
}

TEST_F(LookingAround, WheelAndFingersZoomWithinItsLimits) {
  const auto middle = Service<Screen>().Size() / 2;
  hand.MoveTo(area);
  // Two notches bring the camera from 6 to 6 * 0.81, which is 4.86, as if each took off a tenth.
  // Twenty more would go far past the minimum and stop at 4.
  hand.input.TurnWheel(2);
  RunSeconds(1);
  EXPECT_NEAR(DistanceNow(), 6 * 0.81f, 0.02f);
  hand.input.TurnWheel(20);
  RunSeconds(1);
  EXPECT_NEAR(DistanceNow(), 4, 0.02f);

  // The fingers start 400 apart and close to 200. Halving the gap takes the camera from 4 out to
  // 8, which is also its maximum.
  const auto finger = [&](int32_t id, float x) { return middle + Vector2{id == 1 ? -x : x, 0}; };
  for (const int32_t id : {1, 2}) hand.input.Press(finger(id, 200), id);
  RunFrames(2);
  for (const int32_t id : {1, 2}) hand.input.Move(finger(id, 100), id);
  RunFrames(2);
  for (const int32_t id : {1, 2}) hand.input.Release(finger(id, 100), id);
  RunSeconds(1);
  EXPECT_NEAR(DistanceNow(), 8, 0.02f);
}

TEST_F(LookingAround, AMoveBetweenKeyframesGivesTheCameraBackToTheStage) {
  Drag({200, 0});
  const CameraKeyframe front{.position = {2, 1, -4}, .fieldOfView = 30};
  // The drag before this leaves the camera drifting. The keyframe has to win over that, so after
  // two seconds the camera rests exactly at its position.
  front.SetOn(camera, CameraKeyframe::kTweenSeconds);
  RunSeconds(2);
  EXPECT_LT(Distance(camera.Object().Position(), front.position), 1e-3f);
  // A new drag takes hold of the camera again, even though the keyframe had put it in a place of
  // its own choosing.
  Drag({200, 0});
  EXPECT_GT(Distance(camera.Object().Position(), front.position), 0.5f);
}

// ---- A power core's model ----

TEST_F(Showcase, ACoreWearsItsColoursAndComesIntoBeing) {
  auto* core =
      PowerCore3DObject::Load(*Data().GetPowerCoreById("whetstone"), SceneObject::Create("stand"));
  ASSERT_TRUE(core);
  const auto material = [&](const char* part) {
    return SceneObjectUtils::FindByName(core->Object(), part)
        ->Get<MeshRenderer>()
        ->SharedMaterial();
  };
  EXPECT_EQ(material("stone")->GetColor("_OverallColor"), GetColorFromHexString("FFD35C"));
  RunFrames(2);
  EXPECT_TRUE(SceneObjectUtils::FindByName(core->Object(), "front")->IsActive());  // its emblem

  // One progress drives parts that run on different scales: 0.25 puts the shell's timeline at 0.25
  // and the stone's at 7.5.
  core->SetAppearanceProgress(0.25f);
  EXPECT_FLOAT_EQ(material("shell")->GetFloat("_Timeline"), 0.25f);
  EXPECT_FLOAT_EQ(material("stone")->GetFloat("_Timeline"), 7.5f);
  // The animation waits 0.5 seconds and then runs for 1. After 0.4 seconds the progress is 0, no
  // longer the 0.25 set above, and after 1.6 it has reached 1.
  core->DoAppearAnimation(0.5f, 1);
  RunSeconds(0.4f);
  EXPECT_EQ(core->AppearanceProgress(), 0);
  RunSeconds(1.2f);
  EXPECT_EQ(core->AppearanceProgress(), 1);
}

}  // namespace
}  // namespace vorn

/*
 * Exercises the places that show a troop's model and the stage that holds several such places. The
 * tests ask for troops or tap, let frames or seconds pass, and only then look at the models,
 * because these come and change over time and not within the call. The last test goes on to the
 * stage's cameras and to taps that travel from the screen through the stage to a single place.
 */
#include <gtest/gtest.h>

#include "config/game_data.h"
#include "engine/drawing/cameras/camera.h"
#include "screens/showcase/troop_3d_container.h"
#include "screens/showcase/troop_select_view.h"
#include "session/session.h"
#include "ui/buttons/button_symbol.h"
#include "ui/dialogs/qv_base_dialog.h"
#include "ui/support/ui_scene.h"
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
    // A second child would mean that a replaced model had stayed behind.
    EXPECT_LE(models.size(), 1u);
    return models.empty() ? nullptr : models.front()->Get<TroopViewComponent>();
  }
};

TEST_F(Showcase, OnlyTheLastTroopThatWasAskedForAppears) {
  Troop3DContainer& place = AddPlace();
  EXPECT_TRUE(place.SetupTroop(Troop("lum-vanguard-1")));
  EXPECT_TRUE(place.SetupTroop(Troop("lum-beacon-1"), {.instant = true}));
  // Asking again for the same troop with only the detail changed counts as no new request, whereas
  // a change to locked further down does.
  EXPECT_FALSE(place.SetupTroop(Troop("lum-beacon-1"), {.lowDetail = true}));
  RunFrames(20);
  // A handle and not a pointer, so that it can still be asked once the model has been replaced and
  // destroyed.
  const Handle<TroopViewComponent> beacon = ViewIn(place);
  ASSERT_TRUE(beacon);

  EXPECT_TRUE(place.SetupTroop(Troop("lum-beacon-1"), {.locked = true}));
  RunFrames(20);
  EXPECT_FALSE(beacon);
  EXPECT_TRUE(ViewIn(place));

  place.SetupTroop(Troop("lum-vanguard-1"));
  // No frame has passed since the vanguard was asked for, so its model must not turn up
  // afterwards.
  place.SetupTroop(nullptr);
  RunFrames(20);
  EXPECT_FALSE(ViewIn(place));
  EXPECT_FALSE(place.HasTroop());
}

TEST_F(Showcase, ATapChangesTheFormUnlessAScreenWantsIt) {
  Troop3DContainer& place = AddPlace();
  place.SetupTroop(Troop("lum-vanguard-1"), {.instant = true});
  RunFrames(2);
  for (const TroopForm form : {TroopForm::Alt1, TroopForm::Main}) {
    place.HandleTap();
    RunFrames(3);
    place.HandleTap();  // while it is changing, which doesn't count
    RunSeconds(1.5f);
    EXPECT_EQ(ViewIn(place)->Form(), form);
  }
  int taps = 0;
  // With an intercept set, the tap goes to it alone, and the form stays Main, as the loop has left
  // it.
  place.tapIntercept = [&taps] { ++taps; };
  place.HandleTap();
  RunSeconds(1.5f);
  EXPECT_EQ(taps, 1);
  EXPECT_EQ(ViewIn(place)->Form(), TroopForm::Main);
}

TEST_F(Showcase, AStageGivesWayToTheNextAndEndsWithItsDialog) {
  const ObjectTemplate& stage = Service<Assets>().Load<ObjectTemplate>("showcase/squad");
  QVBaseDialog& dialog =
      *ShowDialog("<widget><QVBaseDialog/><Panel/></widget>").Get<QVBaseDialog>();
  RunFrames(2);
  BattleSetupTroopSelectView::Ensure(stage, /*tied=*/false);
  const Handle<BattleSetupTroopSelectView> first = BattleSetupTroopSelectView::Instance();
  BattleSetupTroopSelectView::Ensure(stage, /*tied=*/true);
  const Handle<BattleSetupTroopSelectView> second = BattleSetupTroopSelectView::Instance();
  RunFrames(2);
  EXPECT_FALSE(first);
  ASSERT_TRUE(second);

  // The slots count from left to right, and each number of them has its camera.
  for (const int32_t count : {3, 6}) {
    second->ClearSelectedCamera();
    second->SetUp(count);
    const Camera& camera = *second->GetCamera();
    for (const Camera* each : second->GetCameras()) {
      EXPECT_EQ(each->IsActiveAndEnabled(), each == &camera);
    }
    // Starts at the left edge of the viewport, so each place must be seen between 0 and 1 and to
    // the right of the one before.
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
    place->tapIntercept = [&tapped, place] { tapped.push_back(place); };
    const Vector3 chest = place->Object().Position() + Vector3{0, 1.2f, 0};
    const Vector3 seen = second->GetCamera()->WorldToViewport(chest);
    // The viewport counts from 0 to 1 but the hand from the middle of the screen: 0.75 becomes a
    // quarter of the width to the right.
    hand.Tap(screen, {(seen.x - 0.5f) * ui.Width(), (seen.y - 0.5f) * ui.Height()});
  }
  // Equal only if each tap has reached its own place, once and in order.
  EXPECT_EQ(tapped, places);

  dialog.Close();
  RunSeconds(1);
  EXPECT_FALSE(BattleSetupTroopSelectView::Instance());
}

}  // namespace
}  // namespace vorn

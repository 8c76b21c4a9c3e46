/*
 * Runs a world view inside a small test scene and checks what a player would see of it. The tests
 * cover the pace of the clock, the making of entity views, hiding, requests through the display
 * bridge, and the way between tiles and pixels. World tests first show a home or a battle where
 * they need one, then change something, let frames or seconds pass and compare tick numbers, the
 * scene clock or the view's objects. The order matters: several checks hold only before the next
 * frame has run, or only after the clock has settled.
 */
#include "view/world/world_view.h"

#include <gtest/gtest.h>

#include "engine/drawing/screen.h"
#include "engine/widgets/ui_root.h"
#include "net/client/error_incidents.h"
#include "records/record.h"
#include "sim/battle/battle_director.h"
#include "sim/battle/setups/world_setup.h"
#include "sim/battle/world_display_bridge.h"
#include "sim/home/home_base.h"
#include "sim/world/factories/entity_factory.h"
#include "sim/world/world_entities.h"
#include "ui/curtain/transition.h"
#include "view/cameras/iso_camera.h"
#include "view/support/world_scene.h"
#include "view/world/tile_view_utils.h"
#include "view/world/world_disabler.h"
#include "view/world/world_view_events.h"

namespace vorn {
namespace {

using Modifier = TickRateModifier;

// ---- The clock ----

TEST(WorldClock, SettlesAtThePaceOfItsModifiersAndEntities) {
  struct Case {
    std::map<Modifier, float> modifiers;
    float entityTickRate, timeScale, ticksPerSecond;
  };
  // Of the modifiers above one the largest counts, and of those below one the smallest; the two
  // are multiplied. So 2 and 3 give 3, 2 and 0.1 give 0.2, and 0.1 and 0.5 give 0.1. Ticks for a
  // second are 10 * timeScale / entityTickRate: with 3 and 2 that is 15, and with 0.5 and 0.5 it
  // stays at 10.
  const Case cases[] = {
      {{}, 1, 1, 10},
      {{{Modifier::FastForward, 2}, {Modifier::Debug, 3}}, 1, 3, 30},
      {{{Modifier::FastForward, 2}, {Modifier::TechniqueTap, 0.1f}}, 1, 0.2f, 2},
      {{{Modifier::TechniqueTap, 0.1f}, {Modifier::CombinerIntro, 0.5f}}, 1, 0.1f, 1},
      {{}, 0.5f, 0.5f, 10},
      {{{Modifier::TechniqueTap, 0.1f}}, 0.5f, 0.1f, 2},
      {{{Modifier::FastForward, 3}}, 2, 3, 15},
  };
  WorldScene scene;
  for (const Case& row : cases) {
    // Each row relies on the modifiers of the row before being gone. If Debug 3 stayed, the third
    // row would settle at 0.3 and not at 0.2.
    TileWorld& world = scene.ShowHome();
    world.SetTickRateForAllEntitiesExcept(row.entityTickRate, nullptr);
    for (const auto& [kind, factor] : row.modifiers) {
      scene.View().AddTickRateMultiplier(kind, factor);
    }
    // The time scale eases towards its goal, so the ticks are counted only after it has had time
    // to arrive.
    scene.RunSeconds(6);
    EXPECT_FLOAT_EQ(SceneClock().timeScale, row.timeScale);

    const uint32_t before = world.TickNumber();
    scene.RunSeconds(4);
    // The four seconds may begin and end between two ticks, so one tick more or less is accepted.
    EXPECT_NEAR(world.TickNumber() - before, row.ticksPerSecond * 4, 1) << row.timeScale;
    // The pace changes how often the world ticks, not how much time a tick stands for.
    EXPECT_FLOAT_EQ(world.TickDeltaTime(), 0.1f);
  }
}

TEST(WorldClock, EasesAnEighthOfTheWayAndRevertsAtOnce) {
  WorldScene scene;
  scene.ShowHome();
  scene.View().AddTickRateMultiplier(Modifier::FastForward, 2);
  scene.RunFrames();
  // The way from 1 to 2 is 1, and an eighth of it gives 1.125.
  EXPECT_FLOAT_EQ(SceneClock().timeScale, 1.125f);

  scene.View().RevertTickRate();
  EXPECT_EQ(SceneClock().timeScale, 1);
  // One more frame shows that the goal was reset too; if it were still 2, the scale would start to
  // rise again.
  scene.RunFrames();
  EXPECT_EQ(SceneClock().timeScale, 1);
}

TEST(WorldClock, AWorldLeftDuringATechniqueDoesNotHurryTheNext) {
  WorldScene scene;
  scene.ShowBattle("small").World().SetTickRateForAllEntitiesExcept(0.5f, nullptr);
  scene.RunSeconds(2);
  // Entities at half pace bring the fixed step from 0.1 towards 0.05. Without a shortened step
  // here, the rest of the test would prove nothing.
  ASSERT_LT(SceneClock().fixedDeltaTime, 0.06f);

  const TileWorld& home = scene.ShowHome();
  scene.RunSeconds(3);
  // Three seconds at ten ticks each make 30. A step of 0.05 left over from the battle would give
  // about 60.
  EXPECT_NEAR(home.TickNumber(), 30, 1);
}

// ---- Population ----

TEST(WorldPopulation, TheWorldStandsStillUntilEachEntityHasItsView) {
  WorldScene scene;
  const TileWorld& world = scene.ShowBattle("big").World();
  EXPECT_EQ(world.TickNumber(), 0u);
  // Comparing the two truth values checks both sides: an entity that can be shown must have a
  // view, and one that can't must have none.
  for (const TileEntity* entity : world.Entities().All()) {
    EXPECT_EQ(scene.View().FindView(entity) != nullptr, entity->viewRepresentable);
  }
}

TEST(WorldPopulation, WithoutAPrimaryWorldItIsAnIncident) {
  WorldScene scene;
  Online().Errors().reasonsToPreventRestartOnErrors.insert(PreventRestartOnErrorReasons::Editor);
  // No home or battle was shown before, so the load finds no world to display.
  WorldView::LoadWorldView();
  ASSERT_TRUE(Online().Errors().Pending());
  EXPECT_EQ(Online().Errors().Pending()->errorCode, 20);
  EXPECT_FALSE(WorldView::IsReady());
}

TEST(WorldPopulation, LeavingHalfWayLiftsTheCurtain) {
  WorldScene scene;
  TileWorld& world = scene.ShowBattle("small").World();
  // The curtain of the first load has to be gone, or the wait for the next one would end at once
  // on the old one.
  scene.RunUntil([] { return !Transition::Transitioning(); });
  WorldView::LoadWorldView();
  scene.RunUntil(Transition::Transitioning);
  // The world must end while the load is still under way, since that is the case under test.
  ASSERT_FALSE(WorldView::IsReady());

  world.End();
  scene.RunSeconds(3);
  EXPECT_FALSE(Transition::Transitioning());
}

// For 10 waiting entities a quarter is 2.5, which goes to 2, and one more makes 3. For 14 it is
// 3.5, which goes to 4 and makes 5. For 30 the same rule would give 9, but before a battle it is
// 2.
TEST(WorldPopulation, LaterEntitiesGetTheirViewsAFewInEachFrame) {
  struct Case {
    bool atHome;
    int waiting;
    size_t made;
  };
  // A quarter, with halves going to the even number, and one more. Before a battle, two.
  const Case cases[] = {{true, 1, 1}, {true, 10, 3}, {true, 11, 4}, {true, 14, 5}, {false, 30, 2}};
  WorldScene scene;
  for (const Case& row : cases) {
    row.atHome ? scene.ShowHome() : scene.ShowBattle("small").World();
    scene.View().debugPaused = true;
    const size_t before = scene.View().EntityViews().size();
    for (int i = 0; i < row.waiting; ++i) {
      scene.AddEntity(Data().GetTroopById("lum-vanguard-1"), {2, 20});
    }
    // Adding an entity makes no view by itself; the count moves only once a frame has run.
    EXPECT_EQ(scene.View().EntityViews().size(), before);
    scene.RunFrames();
    EXPECT_EQ(scene.View().EntityViews().size() - before, row.made) << row.waiting;
  }
}

TEST(WorldPopulation, AShuttleDoesNotWaitInLine) {
  WorldScene scene;
  TileWorld& world = scene.ShowHome();
  // With thirty troops ahead of it, a frame would make only 9 views at home, so a shuttle that
  // stood in line would still be without one.
  for (int i = 0; i < 30; ++i) scene.AddEntity(Data().GetTroopById("lum-vanguard-1"), {2, 20});
  const TileEntity* shuttle =
      world.Entities().CreateShuttle(&Data().shuttleTemplates.front(), *world.DefensiveOwner());
  ASSERT_NE(shuttle, nullptr);
  scene.RunFrames();
  EXPECT_NE(scene.View().FindView(shuttle), nullptr);
}

// ---- Hiding it ----

TEST(WorldDisabling, TheWorldAndItsOverlaysAreHiddenUntilTheLastDisablerGoes) {
  WorldScene scene;
  const TileWorld& world = scene.ShowHome();
  WorldView& view = scene.View();
  const SceneObject& overlay = view.AddOverlayUiPrefab(scene.WriteTemplate("<widget/>"));
  // Moves the time scale away from 1 before the world is hidden, so that the later check for 1 has
  // something to show.
  view.AddTickRateMultiplier(Modifier::FastForward, 2);
  scene.RunFrames(3);
  SceneObject &first = SceneObject::Create("first"), &second = SceneObject::Create("second");
  WorldDisabler::Attach(first);
  WorldDisabler::Attach(second);

  const uint32_t ticks = world.TickNumber();
  // One disabler is left after this, so the world has to stay hidden and its ticks have to stand
  // still for the whole second.
  first.DestroyNow();
  scene.RunSeconds(1);
  EXPECT_FALSE(view.Visible() || overlay.IsActiveInHierarchy() || view.Background()->IsActive());
  EXPECT_EQ(world.TickNumber(), ticks);
  EXPECT_EQ(SceneClock().timeScale, 1);

  second.DestroyNow();
  // No frame runs between the destruction and this check: everything is back at once.
  EXPECT_TRUE(view.Visible() && overlay.IsActiveInHierarchy() && view.Background()->IsActive());
}

TEST(WorldDisabling, WaitsForThePopulation) {
  WorldScene scene;
  scene.ShowHome();
  // A second load makes the view unready again. A disabler attached during it waits, and takes
  // effect in the frames after the view is ready.
  WorldView::LoadWorldView();
  WorldDisabler::Attach(SceneObject::Create("showcase"));
  EXPECT_TRUE(scene.View().Visible());
  scene.RunUntil(WorldView::IsReady);
  scene.RunFrames();
  EXPECT_FALSE(scene.View().Visible());
}

// ---- What the world asks for ----

TEST(DisplayBridge, WhatWasAskedBeforeThereWasAViewIsDone) {
  WorldScene scene;
  TileWorld& home = *FindHomeTileWorld(User());
  config::LockCameraAction lock;
  lock.locked = true;
  // Both requests are made before ShowHome, when no view can answer them yet; the bridge has to
  // keep them.
  home.DisplayBridge().cameraLocking.Set(lock);
  home.DisplayBridge().SetHud(config::HudType::Battle, /*canExit=*/true, /*hidden=*/false);
  // The subscription has to exist before ShowHome, because the HUD is asked for while the view is
  // being set up.
  const Subscription onHud = Service<WorldViewEvents>().battleHudWanted.Subscribe(
      [](WorldView& view, const config::SetHudAction&) {
        view.hud = &SceneObject::Create("hud", &view.Object()).Add<SceneHud>();
      });
  scene.ShowHome();
  EXPECT_FALSE(scene.View().camera->draggable);

  const Handle<SceneHud> hud = scene.View().hud;
  // Going from one kind of HUD to another keeps the object, while NoHud destroys it and so empties
  // the handle.
  home.DisplayBridge().SetHud(config::HudType::Selectable, false, false);
  scene.RunFrames();
  EXPECT_TRUE(hud);
  home.DisplayBridge().SetHud(config::HudType::NoHud, false, false);
  scene.RunFrames();
  EXPECT_FALSE(hud);
}

TEST(DisplayBridge, PansToWhatASelectorFinds) {
  WorldScene scene;
  TileWorld& home = scene.ShowHome();
  const IsoCamera& camera = *scene.View().camera;
  const Vector3 castle = home.Entities().FindCastle()->CenterPosition();
  config::PanCameraAction pan;
  pan.selector.Ensure().building.Ensure().upgradePath_id = "castle";
  // x and y are offsets from the centre of what the selector finds, hence castle.x + 2 and
  // castle.y - 1 below.
  pan.x = 2, pan.y = -1, pan.seconds = 0.5f;
  veskel::Link(pan, Data().Root());
  pan.zoomHeight = camera.minZoom;
  home.DisplayBridge().panning.Set(pan);
  // Leaves the half-second pan ample time to end.
  scene.RunSeconds(2);
  EXPECT_NEAR(camera.GetCurrentPan().x, castle.x + 2, 0.1f);
  EXPECT_NEAR(camera.GetCurrentPan().y, castle.y - 1, 0.1f);
  EXPECT_NEAR(camera.CameraHeight(), camera.minZoom, 0.1f);
}

// ---- Coordinates ----

TEST(ViewCoordinates, TheGroundIsNotMirroredAndComesBackFromTheScreen) {
  WorldScene scene;
  const WorldSetup& setup = scene.ShowHome().Setup();
  scene.RunFrames();
  const auto onScreen = [&](Vector3 tile) {
    const Vector3 pixel =
        scene.View().EngineCamera()->WorldToScreen(TileViewUtils::ModelToView(tile));
    return Vector2{pixel.x, pixel.y};
  };
  const Vector2 middle = Service<Screen>().Size() * 0.5f;
  const auto side = static_cast<float>(setup.width);
  // Screen y grows upwards, so the near corner lies below the middle and a raised point above its
  // ground point. The 200 pixels make a mirrored ground fail clearly.
  EXPECT_LT(onScreen({0, 0, 0}).x, middle.x - 200);     // the left corner
  EXPECT_LT(onScreen({side, 0, 0}).y, middle.y - 200);  // the near one
  EXPECT_GT(onScreen({9, 9, 2}).y, onScreen({9, 9, 0}).y);

  // The half tile would reveal a conversion that rounds to whole tiles, and height 0 is needed
  // because the way back ends on the ground.
  const Vector3 tile{13, 27.5f, 0};
  EXPECT_NEAR(Magnitude(scene.View().GetGroundPointFromScreen(onScreen(tile)) - tile), 0, 0.01f);

  SceneObject& marker = scene.View().AddOverlayUiPrefab(scene.WriteTemplate("<widget/>"));
  marker.SetPosition(
      TileViewUtils::UIPositionFromWorldView(TileViewUtils::ModelToView(tile), marker));
  EXPECT_NEAR(Magnitude(UiRoot::Of(marker)->ToScreen({}, marker) - onScreen(tile)), 0, 0.1f);
}

TEST(ViewCoordinates, ASecondBounceEndsTheFirstAndLeavesTheSizeAsItWas) {
  TestScene scene;
  SceneObject& object = SceneObject::Create("building");
  const auto first = TileViewUtils::DoBounceAnimation(object, {}, 3, 0.4f, 2);
  scene.RunFrames(3);
  // More than twice the resting size of 2, so the second bounce starts while the object is still
  // swollen. Taking that size as the one to return to would fail the last check.
  EXPECT_GT(object.LocalScale().x, 4);
  TileViewUtils::DoBounceAnimation(object, first, 1.2f, 0.2f, 2);
  EXPECT_FALSE(first.swell.IsRunning() || first.settle.IsRunning());
  scene.RunSeconds(2);
  EXPECT_EQ(object.LocalScale(), (Vector3{2, 2, 2}));
}

}  // namespace
}  // namespace vorn

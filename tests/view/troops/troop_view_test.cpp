/*
 * Drives troop views from the outside and reads their forms, animator states, positions and
 * hung-on objects. A test changes the entity or raises its events, runs frames, and looks at what
 * the view made of it. StillBattle keeps the simulation from ticking, so that just the test's own
 * change is at work; tests that need real blows or techniques let a battle run. Some tests remove
 * one troop and show another to see that nothing of the first is left on the model they share.
 */
#include <gtest/gtest.h>

#include "engine/motion/animator.h"
#include "engine/motion/clip_player.h"
#include "engine/particles/particles.h"
#include "foundation/collections/lists.h"
#include "model/army/power_cores/power_core.h"
#include "sim/combat/entity_minion.h"
#include "sim/combat/entity_technique.h"
#include "sim/movement/entity_navigation.h"
#include "sim/movement/units/entity_form_change.h"
#include "sim/world/buildings/entity_power_core.h"
#include "sim/world/entity/entity_position.h"
#include "sim/world/entity/entity_status.h"
#include "view/support/world_scene.h"
#include "view/troops/attachment_view_component.h"
#include "view/troops/footstep_effect_spawner.h"
#include "view/troops/technique_hud.h"
#include "view/troops/troop_view_component.h"

namespace vorn {
namespace {

using enum config::TransformedFormType;

// During a blend the state being blended to counts, so a strike is reported from the start of the
// blend and not from its end.
std::string_view StateOf(const TroopViewComponent& troop, int layer = 0) {
  Animator& animator = *troop.ActiveSubView()->ModelAnimator();
  return animator.NextState(layer).value_or(animator.CurrentState(layer)).name;
}

// The small battle before its first tick. Its marauder has a pool of one model.
class StillBattle : public WorldScene {
 public:
  // Frames still run and views still animate, but the simulation stands still, so what it holds
  // changes when a test changes it.
  explicit StillBattle(const SessionOptions& options = {}) : WorldScene(options) {
    ShowBattle("small");
    View().debugPaused = true;
  }

  // Adds a troop at 3, 20 and returns its view after two frames. prepare runs before those frames,
  // so the view finds what it added to the entity. With a pool of one, a call after the former
  // marauder is removed hands out the same model again.
  TroopViewComponent& Show(const std::function<void(TileEntity&)>& prepare = {},
                           std::string_view id = "vor-marauder-2") {
    TileEntity& entity = AddEntity(Data().GetTroopById(id), {3, 20});
    if (prepare) prepare(entity);
    RunFrames(2);
    return *ViewOf<TroopViewComponent>(entity);
  }
  // Raises the event alone. The form it comes from is taken to be the other of Main and Alt1, so
  // this serves changes between those two.
  static void Change(const TroopViewComponent& troop, TroopForm to, float seconds) {
    troop.Entity().FormChange()->changedForm.Raise({nullptr, to == Main ? Alt1 : Main, to},
                                                   seconds);
  }
};

void GiveWhetstone(TileEntity& troop) {
  auto core = std::make_shared<PowerCore>(Data(), "whetstone", 1);
  troop.AddComponent(*EntityPowerCore::CreateComponentFromPowerCore(troop, core));
}

TEST(TroopView, EndsInTheFormThatWasAskedForLast) {
  struct Step {
    TroopForm to;
    float seconds;
    float wait;
    TroopForm shown;
  };
  const std::vector<Step> cases[] = {
      {{Alt1, 0.6f, 0.2f, Main}},                            // it folds first
      {{Alt1, 0.6f, 0.45f, Alt1}},                           // the animator switches half way
      {{Alt1, 1.8f, 0.7f, Main}},                            // more slowly
      {{Alt1, 0, 0, Alt1}},                                  // no time for an animation
      {{Alt1, 0.6f, 0.1f, Main}, {Main, 0.6f, 0.5f, Main}},  // called back while it folds
      {{Alt1, 0, 0, Alt1}, {Main, 0.6f, 0.1f, Alt1}, {Alt1, 0.6f, 0.5f, Alt1}},
  };
  StillBattle scene;
  // Half of 0.6 s is 0.3, so a wait of 0.2 still shows Main and one of 0.45 shows Alt1; half of
  // 1.8 s is 0.9, which a wait of 0.7 does not reach. In the last two cases a new order comes
  // after 0.1 s, before the switch, and has to win over the one under way.
  for (const auto& steps : cases) {
    SCOPED_TRACE(&steps - cases);
    TroopViewComponent& troop = scene.Show();
    for (const Step& step : steps) {
      scene.Change(troop, step.to, step.seconds);
      scene.RunSeconds(step.wait);
      EXPECT_EQ(troop.Form(), step.shown);
    }
    // Outlasts any change still running: of the 1.8 s one, 1.1 are left.
    scene.RunSeconds(2);
    const TroopForm last = steps.back().to;
    EXPECT_EQ(troop.ActiveSubView(), troop.GetSubView(last));
    // Just one of the two models may be seen, so the one that was left has to be hidden as well.
    EXPECT_EQ(troop.MainSubView()->Object().IsActive(), last == Main);
    EXPECT_EQ(troop.GetSubView(Alt1)->Object().IsActive(), last == Alt1);
    EXPECT_EQ(StateOf(troop), "idle");
  }
}

TEST(TroopView, AScreenChangesFormsWithoutAnEntityAndTheFacingStays) {
  WorldScene scene;
  auto& troop = *scene
                     .Make(R"(<object><TroopViewComponent mainSubView="a" altSubViews="b"/>
                              <object id="a" rotation="0 90 0"><TroopSubViewComponent/></object>
                              <object id="b"><TroopSubViewComponent/></object></object>)")
                     .Get<TroopViewComponent>();
  troop.SetActiveSubview(Alt1);
  troop.SetActiveSubview(Alt2);  // it has none
  // Asking for a missing form leaves the one before in place.
  EXPECT_EQ(troop.ActiveSubView()->Object().name, "b");
  // The first form was turned by 90 degrees and faces along x; the second had no turn of its own
  // and takes this one over with the switch.
  EXPECT_NEAR(troop.ActiveSubView()->Object().Forward().x, 1, 1e-4);

  troop.SetFormTypeWithTransformAnimations(Main);
  // Alt1 is passed, but with the flag the target of the transform just asked for, Main, wins.
  troop.SetActiveSubview(Alt1, true, /*preferTransformingView=*/true);
  EXPECT_EQ(troop.ActiveSubView(), troop.MainSubView());
}

TEST(TroopView, TroopsDriveInAndStandUpEvenWhereTheSimulationKnowsNoChange) {
  WorldScene scene;
  scene.ShowBattle("small");
  for (const char* id : {"vor-marauder", "vor-stitcher"}) {
    // The entity can be there before its view, so both are waited for.
    scene.RunUntil([&] {
      return scene.FindEntity(id) && scene.ViewOf<TroopViewComponent>(*scene.FindEntity(id));
    });
    const auto& troop = *scene.ViewOf<TroopViewComponent>(*scene.FindEntity(id));
    // They come in as Alt1 though no change was raised here, and have one second to stand up once
    // the entrance is over.
    EXPECT_EQ(troop.Form(), Alt1) << id;
    scene.RunUntil([&] { return !troop.Entity().IsEntering(); });
    scene.RunUntil([&] { return troop.Form() == Main; }, 1);
  }
}

TEST(TroopView, ItWalksWindsUpAndStrikesWithTheSimulation) {
  WorldScene scene;
  scene.ShowBattle("small");
  // Time for the marauder to come in and get its view, which the next line takes for granted.
  scene.RunSeconds(2.5f);
  const auto& troop = *scene.ViewOf<TroopViewComponent>(*scene.FindEntity("vor-marauder"));
  scene.RunUntil([&] { return StateOf(troop) == "walk"; }, 10);
  // Walking is read from layer 0 and the strike from layer 1, so one does not hide the other.
  scene.RunUntil([&] { return StateOf(troop, 1) == "strikeReady"; }, 20);
  const TileEntity& target = *troop.Entity().TargetEntity();
  const float health = target.Status().Health();
  // The blow has to have fallen by the frame in which the wind-up ends: the health is compared as
  // soon as the state changes.
  scene.RunUntil([&] { return StateOf(troop, 1) != "strikeReady"; }, 1);
  EXPECT_EQ(StateOf(troop, 1), "strike");
  EXPECT_LT(target.Status().Health(), health);

  Animator& animator = *troop.ActiveSubView()->ModelAnimator();
  // Both kinds of pause are set together and must not add up: once they are lifted, the animator
  // runs at 1 again.
  scene.World().SetPaused(true);
  scene.World().SetPausedForDialog(true);
  const float time = animator.CurrentState(1).normalizedTime;
  scene.RunSeconds(0.5f);
  EXPECT_EQ(animator.CurrentState(1).normalizedTime, time);
  scene.World().SetPaused(false);
  scene.World().SetPausedForDialog(false);
  EXPECT_EQ(animator.speed, 1);
}

TEST(TroopView, ItGlidesOverShortWaysAndJumpsLongOnes) {
  StillBattle scene;
  TroopViewComponent& troop = scene.Show();
  troop.Entity().Position().SetCenterPosition({7, 20, 0});
  scene.RunFrames();
  // The way is four tiles, from 3 to 7, and the first frame covers one of them.
  EXPECT_FLOAT_EQ(troop.Object().Position().x, 4);
  // The entity moves by three tiles, less than before, but the model at 4 is six behind. That
  // distance decides, so it jumps to 10 at once.
  troop.Entity().Position().SetCenterPosition({10, 20, 0});
  scene.RunFrames();
  EXPECT_FLOAT_EQ(troop.Object().Position().x, 10);
}

TEST(TroopView, AFallenTroopLeavesNothingOnItsModelForTheNext) {
  StillBattle scene;
  TroopViewComponent& troop = scene.Show(GiveWhetstone);
  TileEntity& first = troop.Entity();
  SceneObject& robot = troop.MainSubView()->Object();
  const auto hungOn = [&](const char* node) { return robot.FindChild(node)->Children().size(); };
  const auto wounds = [&] { return hungOn("rig/body/damage") + hungOn("rig/body/armR/damage2"); };
  EXPECT_EQ(hungOn("rig/body/core"), 1u);
  // The first wound is there at half health and the second at a tenth. A further drop to 0.4 hangs
  // no double, and healing to 0.9 takes none away.
  for (const auto& [health, count] : {std::pair{0.5f, 1u}, {0.4f, 1u}, {0.1f, 2u}, {0.9f, 2u}}) {
    first.Status().SetHealth(first.Status().MaxHealth() * health);
    EXPECT_EQ(wounds(), count) << health;
  }

  // It falls in its other form, so the wreck's state is left on that form's animator. This is why
  // the next troop is changed to Alt1 at the end and has to be idle there too.
  scene.Change(troop, Alt1, 0);
  first.Status().SetHealth(0);
  first.RemoveImmediately();
  // The wreck is still shown after 1.5 s and the view is gone after 2.1 s, when the model can
  // serve again.
  scene.RunSeconds(1.5f);
  EXPECT_EQ(StateOf(troop), "wreck");
  scene.RunSeconds(0.6f);
  EXPECT_FALSE(scene.View().FindView(&first));

  ASSERT_EQ(&scene.Show(), &troop);
  // Raised on the entity that is gone: the model serves another now and must not answer.
  first.onAnimationEvent.Raise("Celebrate");
  scene.RunSeconds(0.3f);
  EXPECT_EQ(troop.Form(), Main);
  EXPECT_EQ(StateOf(troop), "idle");
  EXPECT_EQ(robot.FindChild("rig")->LocalScale().y, 1);
  // Two wounds and a core hung here before; the new troop was given neither.
  EXPECT_EQ(wounds() + hungOn("rig/body/core"), 0u);
  scene.Change(troop, Alt1, 0);
  EXPECT_EQ(StateOf(troop), "idle");
}

TEST(TroopView, TheDebugCycleGoesRoundTheTriggersAndEndsWithoutAny) {
  WorldScene scene;
  // The controllers made here also have the trigger "transform" and a bool, which the cycle must
  // skip. With nothing else it returns an empty string.
  const auto formWith = [&](const std::string& parameters) {
    return scene
        .Make("<object><TroopSubViewComponent/><Animator><controller>" + parameters +
              R"(<parameter name="transform" type="trigger"/><parameter name="x" type="bool"/>
                 </controller></Animator></object>)")
        .Get<TroopSubViewComponent>();
  };
  EXPECT_EQ(formWith("")->DebugCycleAnimationEvents(true), "");
  auto* form =
      formWith(R"(<parameter name="a" type="trigger"/><parameter name="b" type="trigger"/>)");
  std::string fired;
  // Forwards gives a, b and a again, and one step back from a wraps round to b.
  for (const bool forwards : {true, true, true, false}) {
    fired += form->DebugCycleAnimationEvents(forwards);
  }
  EXPECT_EQ(fired, "abab");
}

TEST(MinionView, ItIsThrownToItsPlaceAndItsModelCanServeOneThatIsNot) {
  StillBattle scene;
  // Thrown from 9, 20 to the 3, 20 where Show puts it: six tiles in 1.2 s are five a second.
  const auto throwIt = [](TileEntity& entity) {
    entity.Add<EntityMinion>(Vector3{9, 20, 0}, 5, 1);
  };
  TroopViewComponent& troop = scene.Show(throwIt);  // for 1.2 s
  scene.RunSeconds(0.55f);
  // About half the way, counting the frames that Show ran: x is near 9 - 3 = 6, and the arc is
  // about 3 high there.
  EXPECT_NEAR(troop.Object().Position().x, 6, 0.5);
  EXPECT_NEAR(troop.Object().Position().y, 3, 0.2);
  scene.RunSeconds(0.7f);
  // 0.55 and 0.7 s are past the 1.2, so it stands on its tile. The simulation's 20 is the scene's
  // z.
  EXPECT_TRUE(troop.IsEnabled() && NearlyEqual(troop.Object().Position(), {3, 0, 20}));

  troop.Entity().RemoveImmediately();
  ASSERT_EQ(&scene.Show(throwIt), &troop);
  // Thrown anew, the same model starts near 9 again and not from the tile where it stood.
  EXPECT_GT(troop.Object().Position().x, 8);
  troop.Entity().RemoveImmediately();  // in the air
  // The flight was broken off, and nothing of it may go on for a troop that was not thrown.
  ASSERT_EQ(&scene.Show(), &troop);
  EXPECT_TRUE(troop.IsEnabled() && NearlyEqual(troop.Object().Position(), {3, 0, 20}));
}

TEST(AttachmentView, ACoreIsWornByEachFormFlaresAtABlowAndCanBeSwapped) {
  StillBattle scene;
  TroopViewComponent& troop = scene.Show(GiveWhetstone);
  auto& attachments = *troop.Object().Get<AttachmentViewComponent>();
  SceneObject& socket = *attachments.GetAttachmentSocket("core");
  SceneObject& worn = *socket.Children().at(0);
  // The hidden form has a core on its own socket, so a change of form need not move one across.
  EXPECT_EQ(troop.GetSubView(Alt1)->Object().FindChild("rig/body/core")->Children().size(), 1u);

  // The wind-up alone must not flare; the trigger that ends it does.
  troop.MainSubView()->SetAnimationBool("StrikePrecast", true);
  EXPECT_FALSE(worn.Get<ClipPlayer>()->IsPlaying());
  troop.MainSubView()->SetAnimationTrigger("StrikePreCastEndT");
  EXPECT_TRUE(worn.Get<ClipPlayer>()->IsPlaying("flare"));

  SceneObject& other = SceneObject::Create("other");
  attachments.ReplaceAttachmentsOnSocket("core", &other);
  // The core is hidden and not destroyed while another object has its socket, which is why it can
  // be restored.
  EXPECT_TRUE(!worn.IsActive() && other.Parent() == &socket);
  attachments.RestoreAttachmentsOnSocket("core");
  EXPECT_TRUE(worn.IsActive());
}

// A flag that does no more than move its own object to the place it is given, so the test can read
// the target from the object's position.
class TestFlag : public Component, public TechniqueTargetFlag {
 public:
  void MoveTo(Vector3 modelPosition) override { Object().SetPosition(modelPosition); }
  SceneObject& FlagObject() const override { return Object(); }
};

TEST(TechniqueView, AChargeHasItsFlagAndHidesTheVehicleOnlyWhileItIsFast) {
  // The test sets the option for charges itself, whatever the config holds. As gives null for
  // techniques of another kind, which are left as they are.
  WorldScene scene({.editConfig = [](config::GameConfig& config) {
    for (auto& technique : config.techniques) {
      auto* charge = veskel::As<config::TechniqueWarrior>(technique.get());
      if (charge) charge->hideWhenAboveSpeedThreshold = true;
    }
  }});
  // Turns null when the flag's object is destroyed, which is how the test sees the flag go.
  Handle<TestFlag> flag;
  scene.Write("ready.xml", "<object/>");
  // Set before the battle is shown, so that views find it from the start. makeTargetFlag keeps a
  // handle for the test and returns the plain pointer.
  Service<TechniqueHud>() = {.readyMark = &Service<Assets>().Load<ObjectTemplate>("ready"),
                             .makeTargetFlag = [&](const TileEntity&) {
                               return (flag = &SceneObject::Create("flag").Add<TestFlag>()).Get();
                             }};
  scene.ShowBattle("small");
  // Long enough for the technique to be ready, which the mark then shows.
  scene.RunSeconds(8);
  const TileEntity& entity = *scene.FindEntity("vor-marauder");
  const auto& troop = *scene.ViewOf<TroopViewComponent>(entity);
  // The mark hangs beside the model, under the same parent, and not on the model itself.
  const auto isMarked = [&] { return troop.Object().Parent()->FindChild("ready") != nullptr; };
  EXPECT_TRUE(isMarked());
  // A selected unit takes the mark away, and as no charge has begun there is no flag yet.
  Service<TechniqueHud>().hasSelectedUnit = true;
  scene.RunFrames();
  EXPECT_FALSE(isMarked() || flag);

  // The model is hidden once the charge is fast enough, and by then the troop has to be in its
  // other form.
  scene.RunUntil([&] { return !troop.ActiveSubView()->Object().IsActive(); }, 5);
  EXPECT_EQ(troop.Form(), Alt1);
  ASSERT_TRUE(flag);
  EXPECT_EQ(flag->Object().Position(), entity.Technique()->GetTechniqueTarget());

  scene.RunUntil([&] { return !entity.Technique()->TechniqueIsInProgress(); }, 10);
  // The change back to Main may outlast the technique, so it gets a second more.
  scene.RunSeconds(1);
  EXPECT_FALSE(flag);
  EXPECT_TRUE(troop.Form() == Main && troop.MainSubView()->Object().IsActive());
}

TEST(TurretViewComponentBot, AVehiclesGunAimsAtALivingTargetWhereverItDrives) {
  StillBattle scene;
  TroopViewComponent& beacon = scene.Show({}, "lum-beacon-1");
  beacon.SetActiveSubview(Alt1);
  const SceneObject& gun = *beacon.ActiveSubView()->Object().FindChild("rig/body/gun");
  TileEntity& castle = *scene.FindEntity("castle");
  // Leaves out the difference in height, so that just the turn in the plane counts.
  const auto offAim = [&](Vector3 target) {
    Vector3 way = target - gun.Position();
    way.y = 0;
    return Angle(gun.Forward(), way);
  };

  beacon.Entity().Navigation()->SetTargetEntity(&castle);
  // The beacon is turned by a right angle between the rounds, so a gun fixed to it would miss the
  // castle in at least one of them.
  for (const Vector2 facing : {Vector2{1, 0}, {0, -1}}) {
    beacon.Entity().Position().FaceVector(ToVector3(facing));
    scene.RunFrames(3);
    EXPECT_LT(offAim(castle.ViewPosition()), 1);
  }
  // A target without health is let go of, though the test does not take it from the navigation.
  castle.Status().SetHealth(0);
  scene.RunFrames(3);
  EXPECT_GT(offAim(castle.ViewPosition()), 20);
}

TEST(FootstepEffectSpawner, AFootThatHoversMakesOneStep) {
  TestScene scene;
  SceneObject& foot = SceneObject::Create("foot");
  auto& spawner = foot.Add<FootstepEffectSpawner>();
  spawner.AddFoot(foot);
  // Added twice on purpose: a foot that was kept twice would count its steps double.
  spawner.AddFoot(foot);
  int steps = 0;
  const Subscription onStep = spawner.stepped.Subscribe([&](SceneObject&) { ++steps; });
  // A step counts on touching down after a real lift. Rising to 0.03 does not arm the foot again
  // and rising to 0.06 does, so the border lies between the two.
  for (const auto& [height, count] :
       {std::pair{0.2f, 0}, {0, 1}, {0.03f, 1}, {0, 1}, {0.06f, 1}, {0, 2}}) {
    foot.SetPosition({0, height, 0});
    scene.RunFrames();
    EXPECT_EQ(steps, count) << height;
  }
}

}  // namespace
}  // namespace vorn

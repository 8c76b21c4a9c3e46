/*
 * Flies shuttles through their states in a battle and at home, and checks where they are, what
 * they announce and when they let troops out. A state set from outside starts a flight, ticks
 * carry it on, and the shuttle moves to the next state by itself. In battle a deploy settles the
 * landing spot, and an emptied shuttle leaves. At home the traffic component reports arrivals and
 * landings.
 */
#include "sim/movement/shuttles/shuttle_navigation.h"

#include <gtest/gtest.h>

#include "foundation/logging/captured_log.h"
#include "sim/combat/entity_technique.h"
#include "sim/home/test_home.h"
#include "sim/movement/shuttles/shuttle_traffic.h"
#include "sim/movement/shuttles/shuttle_troop_deployer.h"

namespace vorn {
namespace {

using State = ShuttleNavigation::State;

// A battle with one shuttle of three slots. The order of the members matters: the log must be
// captured before the initialiser of entity creates the shuttle.
struct BattleShuttle : TestWorld {
  BattleShuttle()
      : TestWorld(
            R"(shuttleTemplates { id: "trio" numSlots: 3 shuttleTemplate_id: "shuttle-craft-1" })"),
        entity(*World().Entities().CreateShuttle(data->GetShuttleTemplateById("trio"),
                                                 *World().OffensiveOwner())),
        shuttle(*entity.FindComponent<ShuttleNavigation>()) {}

  const CapturedLog unheard;  // the session objects to a shuttle that is made between ticks
  TileEntity& entity;
  ShuttleNavigation& shuttle;
};

// Setting the state it already has changes nothing, so 50 ticks pass without state time or
// movement. Asking for a landing zone only computes one and leaves the landing spot unset.
TEST(ShuttleNavigation, SleepsUntilItGetsAState) {
  BattleShuttle field;
  field.shuttle.SetState(State::EnteringToLand);  // which it is in
  const Vector3 wouldLandAt = field.shuttle.GetLandingZone(2, 20);
  field.Tick(50);
  EXPECT_EQ(field.shuttle.StateTime(), 0);
  EXPECT_EQ(field.entity.CenterPosition(), (Vector3{85, -19, 8}));
  EXPECT_LT(wouldLandAt.x, 0);
  EXPECT_EQ(field.shuttle.GetLandingSpot(), Vector3{});
}

TEST(ShuttleNavigation, ADeployDuringTheApproachLandsItAfterwardsAndTheHumStopsOnce) {
  BattleShuttle field;
  std::vector<State> states;
  std::string sounds;
  // Starts and stops of sounds go into one string, which therefore shows their order as well as
  // their number.
  const Subscription subscriptions[] = {
      field.shuttle.stateChanged.Subscribe([&](State state) { states.push_back(state); }),
      field.context.events.sound.Subscribe([&](const std::string& name) { sounds += "+" + name; }),
      field.context.events.soundStop.Subscribe(
          [&](const std::string& name) { sounds += "-" + name; })};

  field.shuttle.SetState(State::EnteringToHoldingPosition);
  field.Tick(5);
  field.shuttle.SetupForTroopDeploy(2, 20);
  field.shuttle.SetupForTroopDeploy(40, 20);  // the first has settled it
  ASSERT_TRUE(field.TickUntil([&] { return states.size() == 2; }));
  // It holds at the x of the first deploy, 2. Had the second call counted, this would be 40.
  EXPECT_EQ(field.entity.CenterPosition(), (Vector3{2, -14, 14}));
  ASSERT_TRUE(field.TickUntil([&] { return states.size() == 3; }));
  EXPECT_LT(field.shuttle.GetLandingSpot().x, 0);
  EXPECT_EQ(field.entity.CenterPosition(), field.shuttle.GetLandingSpot());

  field.shuttle.Exit();
  ASSERT_TRUE(field.TickUntil([&] { return field.entity.IsRemoved(); }));
  EXPECT_EQ(field.entity.CenterPosition(), field.shuttle.GetLandingSpot() + (Vector3{-30, 0, 18}));
  // One more tick after the removal, so that a state or a sound announced twice would show up
  // below.
  field.Tick();
  EXPECT_EQ(states, (std::vector{State::EnteringToHoldingPosition, State::HoldingPositionToLand,
                                 State::Landed, State::LaunchingToLeave}));
  EXPECT_EQ(sounds, "+Carrier_Hover_Takeoff-Carrier_Hover_Takeoff");
}

// The state is worked on for 50 ticks but the complaint comes once. This log is opened after the
// shuttle was made, so it holds nothing from that moment.
TEST(ShuttleNavigation, WithoutALandingPositionItSaysSoAndStays) {
  BattleShuttle field;
  const CapturedLog log;
  field.shuttle.SetState(State::HoldingPositionToLand);
  field.Tick(50);
  EXPECT_EQ(field.shuttle.CurrentState(), State::HoldingPositionToLand);
  ASSERT_EQ(log.Lines().size(), 1u);
  EXPECT_NE(log.Lines()[0].find("without a landingPosition"), std::string::npos);
}

// The layout "bare" has nothing but its id and so offers no authored path. It is set after the
// departure, so only the return differs between the two rounds. Both must take the same time and
// end at the very place where the shuttle stood.
TEST(ShuttleNavigation, LeavesHomeAndComesBackEvenWithoutAPathForThat) {
  for (const char* ground : {"valley", "bare"}) {
    TestHome home(R"(canvasLayouts { id: "bare" })");
    ShuttleNavigation& shuttle = home.AddShuttle({4, 20, 0});
    shuttle.SetState(State::LeavingForBattle);
    home.Tick(50);
    EXPECT_EQ(shuttle.CenterPosition(), (Vector3{-36, 30, 20}));

    std::string told;
    ShuttleTraffic& traffic = *home.World().FindComponent<ShuttleTraffic>();
    const Subscription subscriptions[] = {
        traffic.arriving.Subscribe([&](ShuttleNavigation&) { told += "arriving "; }),
        traffic.landed.Subscribe([&](ShuttleNavigation&) { told += "landed"; })};
    home.World().Setup().canvasLayout = home.data->GetCanvasLayoutById(ground);
    shuttle.SetState(State::ReturningFromBattle);
    home.Tick(31);
    EXPECT_EQ(told, "arriving landed") << ground;
    EXPECT_EQ(shuttle.CurrentState(), State::LandedAtHome);
    EXPECT_EQ(shuttle.CenterPosition(), (Vector3{4, 20, 0}));
  }
}

// The clock is read through a reference, so raising appTime moves the view without any tick. Half
// of the flight is 1.5 seconds, so the whole takes 3.
TEST(ShuttleNavigation, IsShownByTheClientsClockBetweenTicks) {
  TestHome home;
  float appTime = 100;
  home.host.appTime = [&] { return appTime; };
  ShuttleNavigation& shuttle = home.AddShuttle({4, 20, 0});
  shuttle.SetState(State::LeavingForBattle);
  appTime += 1.5f;  // half way, at the second of three points
  EXPECT_LT(Distance(shuttle.GetProjectedViewPosition(), {0, 5, 20}), 1e-4);
}

// Troops wait in their slots until the shuttle is in the state Landed, then come out one per tick
// at the shuttle's own position, not at the place they were queued for.
TEST(ShuttleTroopDeployer, ReleasesOneTroopInATickAndLeavesWhenAllSlotsAreEmpty) {
  BattleShuttle field;
  auto& deployer = *field.entity.FindComponent<ShuttleTroopDeployer>();
  const config::TroopTemplate& vanguard = *field.data->GetTroopById("lum-vanguard-1");
  std::vector<TileEntity*> released;
  const Subscription onAdded = field.World().Entities().added.Subscribe(
      [&](TileEntity& entity) { released.push_back(&entity); });
  field.Tick(5);
  deployer.QueueTroop(vanguard, {5, 20}, 2);
  deployer.QueueTroop(vanguard, {5, 22}, 1);
  field.Tick(5);
  EXPECT_TRUE(released.empty());

  // The position has to be known before LandedAtHome, which moves the shuttle to it. Landed then
  // starts the release.
  field.shuttle.SetLandingPosition({-3, 20, 0});
  field.shuttle.SetState(State::LandedAtHome);  // puts it there
  field.shuttle.SetState(State::Landed);
  field.Tick();
  ASSERT_EQ(released.size(), 1u);
  EXPECT_EQ(released[0]->CenterPosition(), (Vector3{-3, 20, 0}));
  EXPECT_EQ(released[0]->Technique()->TechniqueLevel(), 2);
  EXPECT_TRUE(released[0]->IsEntering());
  field.Tick();
  EXPECT_EQ(released.size(), 2u);

  // Two of the three slots have been used, so it waits however long that takes. Once the third is
  // filled, one tick releases the troop and 30 more pass before the launch.
  field.Tick(100);
  deployer.QueueTroop(vanguard, {5, 24}, 1);
  field.Tick(1 + 30);
  EXPECT_EQ(field.shuttle.CurrentState(), State::Landed);
  field.Tick();
  EXPECT_EQ(field.shuttle.CurrentState(), State::LaunchingToLeave);
}

}  // namespace
}  // namespace vorn

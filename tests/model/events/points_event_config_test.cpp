/*
 * Tests which points event is current at a given time and what it means for the player: rewards,
 * steps, entry and raid tokens. Each test writes a live config as text, moves the player's clock
 * and asks the context's PointsEventConfig, which reads both afresh. Config times are in
 * milliseconds, and At sets the clock on the same scale.
 */
#include "model/events/points_event_config.h"

#include <gtest/gtest.h>

#include "config/operations/live_records.h"
#include "model/context/demo_player.h"
#include "model/context/live_fixture.h"
#include "model/context/make_player_port.h"
#include "model/events/user_event_points.h"

namespace vorn {
namespace {

// Joins the test and the player in one object, so each test starts with a fresh context, profile
// and clock.
struct PointsEventConfigTest : testing::Test, DemoPlayer {
  // Shown from 5 s to 25 s, and running from 10 s to 20 s.
  const liveconfig::PointsEvent* SetEvent(const std::string& more) {
    // The pointer stays valid after a later call, because SetLive keeps the configs it has
    // replaced.
    return &SetLive(context, R"(pointsEvents { id: "a" liveStatus: LiveStatus_Live
        visibleStartTime: 5000 eventStartTime: 10000 eventEndTime: 20000 visibleEndTime: 25000 )" +
                                 more + "}")
                .pointsEvents.front();
  }
  void At(int64_t ms) { now = UnixMsToDateTime(ms); }

  const PointsEventConfig& events = context.PointsEvents();
};

TEST_F(PointsEventConfigTest, KeepsToWindowsThatIncludeTheirStartButNotTheirEnd) {
  const auto* event = SetEvent("");
  const struct {
    int64_t ms;
    // An event is over from 20000 on, when it no longer runs but is still shown. At 25000 it is no
    // longer shown either.
    bool visible, running, over;
  } cases[] = {{4999, false, false, false}, {5000, true, false, false}, {9999, true, false, false},
               {10000, true, true, false},  {19999, true, true, false}, {20000, true, false, true},
               {25000, false, false, true}};
  for (const auto& c : cases) {
    At(c.ms);
    EXPECT_EQ(events.GetCurrentVisiblePointsEvent() == event, c.visible) << c.ms;
    EXPECT_EQ(events.GetCurrentRunningPointsEvent() == event, c.running) << c.ms;
    EXPECT_EQ(events.IsEventOver(event), c.over) << c.ms;
  }
}

// The draft comes first and its times would fit, but it is passed over as it is not live.
TEST_F(PointsEventConfigTest, PrefersARunningEventToOneThatIsOnlyShown) {
  SetLive(context, R"(
      pointsEvents { id: "draft" liveStatus: LiveStatus_Draft eventEndTime: 99 visibleEndTime: 99 }
      pointsEvents { id: "shown" liveStatus: LiveStatus_Live visibleEndTime: 99
                     totaliserRewards { eventPointsRequired: 1 } }
      pointsEvents { id: "running" liveStatus: LiveStatus_Live eventEndTime: 50
                     totaliserRewards { eventPointsRequired: 2 } pointsVisual { name: "embers" } })");
  At(10);
  EXPECT_EQ(events.GetCurrentPointsEventId(), "running");
  // The running event is the current one and has no visible time of its own, so null is given here
  // although the other event is being shown.
  EXPECT_EQ(events.GetCurrentVisiblePointsEvent(), nullptr);
  EXPECT_EQ(events.GetCurrentPointsName(), "embers");
  EXPECT_EQ(MakePlayerPort(context).pointsName(), "embers");
  EXPECT_EQ(events.GetTotaliserRewards().front().eventPointsRequired, 2);
  EXPECT_EQ(events.GetHighestTotaliserReward()->eventPointsRequired, 2);
  At(50);
  EXPECT_EQ(events.GetCurrentPointsEventId(), "shown");
  // The event shown has no pointsVisual, so the default name stands in.
  EXPECT_EQ(events.GetCurrentPointsName(), "default-event-points");
}

TEST_F(PointsEventConfigTest, EndsAnEventForTheUserWhenThereIsNothingLeftToWin) {
  const std::string prize = R"( leaderboard { tiers { rewards: "event-gold" } })";
  // A run-through takes 1000 points, so two are complete at 2000 and not at 1999. A leaderboard
  // prize that the config knows keeps the event open beyond that, and an unknown one does not. A
  // limit of 0 means no limit, and -1 leaves no rewards from the start. The last case needs
  // 3,000,000,000 points, which would turn negative in a signed 32-bit product and end the event
  // at 5 points.
  const struct {
    std::string rules;
    int32_t points;
    bool finished;
  } cases[] = {{"maxEventRunThroughs: 2", 1999, false},
               {"maxEventRunThroughs: 2", 2000, true},
               {"maxEventRunThroughs: 2" + prize, 2000, false},
               {R"(leaderboard { tiers { rewards: "unknown" } })", 1000, true},
               {"maxEventRunThroughs: 0", 9000, false},
               {"maxEventRunThroughs: -1", 0, true},
               {"maxEventRunThroughs: -1" + prize, 0, false},
               {"maxEventRunThroughs: 3000000", 5, false}};  // more than 32 bits hold
  At(15000);
  for (const auto& c : cases) {
    const auto* event = SetEvent("totaliserRewards { eventPointsRequired: 1000 } " + c.rules);
    // Set after the event, since the points belong to the event that is current at the time.
    user.EventPoints().SetPoints(c.points);
    EXPECT_EQ(events.IsEventFinishedForUser(event), c.finished) << c.rules;
    EXPECT_EQ(events.IsRunningForUser(event), !c.finished) << c.rules;
  }
}

TEST_F(PointsEventConfigTest, AnAnnouncedEventHasNoPointsOfTheLastOne) {
  At(1000);
  const auto& live = SetLive(context, R"(
      pointsEvents { id: "last" liveStatus: LiveStatus_Live eventEndTime: 4000 }
      pointsEvents { id: "next" liveStatus: LiveStatus_Live visibleStartTime: 5000
                     eventStartTime: 10000 eventEndTime: 20000 visibleEndTime: 25000
                     totaliserRewards { eventPointsRequired: 10 } })");
  // Earned in the event that runs at 1000. The next one needs just 10, so it would seem finished
  // at 5000 if these 100 were carried over.
  user.EventPoints().SetPoints(100);
  At(5000);
  EXPECT_FALSE(events.IsEventFinishedForUser(&live.pointsEvents[1]));
}

TEST_F(PointsEventConfigTest, FindsTheStepsAroundAScore) {
  At(15000);
  SetEvent("totaliserRewards { eventPointsRequired: 1000 }");
  // With a single step there is nothing further to aim for, so next is null.
  EXPECT_EQ(events.FindPreviousAndCurrentRewards(500).next, nullptr);

  // Written from the highest to the lowest, to show that the steps are found whatever their order
  // in the config.
  SetEvent(R"(totaliserRewards { eventPointsRequired: 3000 }
              totaliserRewards { eventPointsRequired: 2000 }
              totaliserRewards { eventPointsRequired: 1000 })");
  // A score that meets a step exactly has it as the previous one, except at the highest, where
  // 3000 still gives 2000 and 3000. Beyond that the steps begin again: 3500 gives the same pair as
  // 500. Below the first step, previous is not null but a step of 0 points.
  const int32_t cases[][3] = {
      {1500, 1000, 2000}, {2000, 2000, 3000}, {3000, 2000, 3000}, {500, 0, 1000}, {3500, 0, 1000}};
  for (const auto& [points, previous, next] : cases) {
    const auto steps = events.FindPreviousAndCurrentRewards(points);
    EXPECT_EQ(steps.previous->eventPointsRequired, previous) << points;
    EXPECT_EQ(steps.next->eventPointsRequired, next) << points;
  }
}

TEST_F(PointsEventConfigTest, AdmitsOnlyThoseWhoMeetAllRequirements) {
  const std::pair<const char*, bool> cases[] = {
      {R"(participationRequirements: "castle-level-2")", true},
      {R"(participationRequirements: ["castle-level-2", "never"])", false},
      {R"(participationRequirements: "unknown")", false},
      {"eventType: PointsEventType_Alliance", false}};
  // A castle of level 3 meets the demand for level 2. The requirement named never and the unknown
  // one each refuse the player by themselves.
  World().Build(*context.Data().GetBuildingById("castle-3"));
  for (const auto& [rules, admitted] : cases) {
    EXPECT_EQ(events.MeetsRequirements(SetEvent(rules)), admitted) << rules;
  }
}

TEST_F(PointsEventConfigTest, AppliesTheRulesOfARaidOnlyWhileItRuns) {
  const auto* raid = SetEvent(R"(
      allianceRaidBases { id: "fort" }
      allianceRaidConfig { maximumRaidTokens: 4 raidTokenRechargeTimeSeconds: 600 })");
  // The raid is shown but has not begun. Its battles are already recognised, while the token cap
  // is 0 and the recharge time is 3600 instead of the 600 in its config.
  At(7000);
  EXPECT_TRUE(events.IsRaidBattle());
  EXPECT_EQ(events.GetAllianceRaidTokenCap(), 0);
  EXPECT_EQ(events.SecondsToRaidTokenRegen(), 3600);
  At(15000);
  EXPECT_EQ(events.GetAllianceRaidTokenCap(), 4);
  EXPECT_EQ(events.SecondsToRaidTokenRegen(), 600);
  // 2500 points are shown as 2 and 500 as 1, so a small score is not shown as nothing. Zero
  // remains 0.
  for (const auto& [points, shown] : {std::pair(2500, 2), {500, 1}, {0, 0}}) {
    EXPECT_EQ(events.GetEventPointsDisplay(points), shown);
  }
  At(25000);
  // With no current event the points are shown as they are. Passing the raid itself still gives
  // its own scale.
  EXPECT_EQ(events.GetEventPointsDisplay(2500), 2500);
  EXPECT_EQ(events.GetEventPointsDisplay(2500, *raid), 2) << "in results that are read later";
  EXPECT_TRUE(events.FindRaidBase("fort")) << "for the replays of its battles";
}

}  // namespace
}  // namespace vorn

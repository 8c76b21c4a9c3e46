/*
 * Drives a demo player's event points by hand: a test puts events into the live config, feeds in a
 * sync or a notification, moves the clock and calls Update, then looks at points, pop-ups, rewards
 * and tokens. Server answers come from a fake that holds each reply until the test raises it, so a
 * test decides what happens between question and answer. The fixture gathers the ids of the events
 * that pop up in one list, which grows over a whole test unless it is cleared. A second fixture
 * builds on the first and checks the contributions board of an alliance.
 */
#include "model/events/user_event_points.h"

#include <gtest/gtest.h>

#include <deque>
#include <utility>

#include "foundation/time/driven_device_clock.h"
#include "model/alliance/alliance.h"
#include "model/alliance/alliance_registry.h"
#include "model/context/demo_player.h"
#include "model/context/live_fixture.h"
#include "model/context/player_actions.h"
#include "model/events/user_event_news.h"
#include "model/events/user_event_points_rewards.h"
#include "model/notifications/notifications_manager.h"
#include "model/profile/player_info.h"
#include "model/profile/user_rooster_data.h"
#include "records/net/base_ops.h"

namespace vorn {
namespace {

using Board = model::LeaderboardDataTO;
using AllianceEntry = model::MyAllianceLeaderboardEntryTO;

// Stands in for the server. Both leaderboard requests add to the same counter and only subscribe
// the callback, so nothing is answered until the test raises boardReply or entryReply, and a
// caller who has dropped his Subscription by then hears nothing.
struct EventServer : PlayerActions {
  void RequestRaidBaseStats(UserProfile&, const std::string&) override { ++statsRequests; }
  Subscription RequestEventContributions(UserProfile&, const std::string&, const std::string&,
                                         std::function<void(const Board*)> done) override {
    ++requests;
    return boardReply.Subscribe(std::move(done));
  }
  Subscription RequestMyAllianceLeaderboardEntry(
      UserProfile&, const std::string&, std::function<void(const AllianceEntry*)> done) override {
    ++requests;
    return entryReply.Subscribe(std::move(done));
  }

  int statsRequests = 0;
  int requests = 0;
  Event<const Board*> boardReply;
  Event<const AllianceEntry*> entryReply;
};

struct UserEventPointsTest : testing::Test, DemoPlayer {
  // The fake goes into the ports before any test body runs; Server() casts without a check and
  // relies on that.
  UserEventPointsTest() { context.ports.actions = std::make_unique<EventServer>(); }

  EventServer& Server() { return static_cast<EventServer&>(context.Actions()); }
  // The given text is appended to a player whose clide is "me", so it must consist of further
  // RespSync fields in protobuf text format. The tutorial switch is set locally after the sync has
  // been taken in.
  void Sync(const std::string& text) {
    user.PopulateFromSync(
        FromText<commands::RespSync>(R"(player { profile { clide: "me" } })" + text));
    user.Info().SetSwitch("tutorialfinished", true, /*sendToServer=*/false);
  }
  // Events begin and end for the player when Update notices the new time. A test that assigns now
  // by itself moves the clock without that step.
  void UpdateAt(int64_t ms) {
    now = UnixMsToDateTime(ms);
    points.Update();
  }
  // Times are Unix milliseconds, to match UpdateAt. The text in more lands inside the event's
  // braces, so it can add any field of the event, and several results can be joined into one
  // config.
  static std::string EventBetween(const std::string& id, int64_t start, int64_t end,
                                  const std::string& more = "") {
    return "pointsEvents { id: '" + id + "' liveStatus: LiveStatus_Live visibleEndTime: 9999" +
           " eventStartTime: " + std::to_string(start) + " eventEndTime: " + std::to_string(end) +
           " " + more + "}";
  }

  UserEventPoints& points = user.EventPoints();
  std::vector<std::string> popUps;
  // Declared after popUps on purpose: members are destroyed in reverse order, so the subscription
  // ends before the vector that its callback writes to.
  Subscription onPopUp = user.EventNews().popUpDue.Subscribe(
      [this](const auto& event) { popUps.push_back(event.id); });
};

// The sync names two events but only "endless" is live. Its 40 points plus the 2 added make 42,
// and the 900 of "old" stay out. The rewards work likewise: one "a" of two allowed leaves room for
// one more, whereas the 5 of "old" would have used up the limit at once.
TEST_F(UserEventPointsTest, TakesFromTheSyncWhatBelongsToTheCurrentEvent) {
  SetLive(context, EndlessEvent("maxEventRunThroughs: 2"));
  Sync(R"(pointsEventParticipations { eventId: "old" points: 900 }
          pointsEventParticipations { eventId: "endless" points: 40 }
          eventRewardRecord { eventId: "old" rewards { rewardId: "a" count: 5 } }
          eventRewardRecord { eventId: "endless" rewards { rewardId: "a" count: 1 } })");
  EXPECT_FALSE(points.ShouldShowTakePartDialog());
  points.Add(2);
  // Setting the config again must not start the event afresh, or the 2 points added since the sync
  // would be lost.
  SetLive(context, EndlessEvent("maxEventRunThroughs: 2"));
  EXPECT_EQ(points.EventPoints(), 42) << "the same event in a new config";

  UserEventPointsRewards& rewards = user.EventPointsRewards();
  EXPECT_TRUE(rewards.CanEarnMoreTotalizerRewards("a"));
  rewards.AddReward("a", now);
  EXPECT_FALSE(rewards.CanEarnMoreTotalizerRewards("a"));
}

TEST_F(UserEventPointsTest, CountsTheRunThroughsOfTheTotaliser) {
  // The columns are the allowed run-throughs, the score, the points within the totaliser and the
  // prestige level. With 1000 points a run and 3 runs, 4200 is cut to 3000, and the level stops at
  // 2 because the last run is still being filled or is full. With 0 or -1 there is no limit, so
  // 4200 stays whole and gives level 4.
  const int32_t cases[][4] = {{3, 999, 999, 0},
                              {3, 1000, 1000, 1},
                              {3, 4200, 3000, 2},
                              {0, 4200, 4200, 4},
                              {-1, 4200, 4200, 4}};
  for (const auto& [runThroughs, score, inTotaliser, level] : cases) {
    SetLive(context, EndlessEvent("totaliserRewards { eventPointsRequired: 1000 } "
                                  "maxEventRunThroughs: " +
                                  std::to_string(runThroughs)));
    points.SetPoints(score);
    EXPECT_EQ(points.TotaliserEventPoints(), inTotaliser) << score;
    EXPECT_EQ(points.PrestigeLevel(), level) << score;
  }
  // The last case left 4200 points without a limit, so this makes 5200 and reaches level 5.
  // HasPrestiged holds until the previous points are brought up to date. Two levels are worth 2 *
  // 1000 points.
  points.Add(1000);
  EXPECT_TRUE(points.HasPrestiged());
  points.UpdatePreviousPrestigePoints();
  EXPECT_FALSE(points.HasPrestiged());
  EXPECT_EQ(points.GetAmountToRemoveFromEventPoints(2), 2000);
}

TEST_F(UserEventPointsTest, InvitesToAnEventShowsItsResultAndBeginsTheNextWithoutPoints) {
  now = UnixMsToDateTime(150);
  // The later event is listed first, so the current one has to be found by its times and not by
  // its place in the config.
  SetLive(context, EventBetween("second", 300, 400) + EventBetween("first", 100, 200));
  points.Update();
  EXPECT_TRUE(popUps.empty()) << "before the sync";

  Sync("");
  // The second update, still within the first event, must not invite him again.
  UpdateAt(150);
  UpdateAt(160);
  EXPECT_EQ(popUps, std::vector<std::string>{"first"});

  points.Add(30);
  EXPECT_FALSE(points.ShouldShowTakePartDialog()) << "before a sync knows of his first points";
  // The first event ended at 200, so its id pops up a second time, now for the result. The update
  // at 202 shows that the result comes once, too.
  UpdateAt(201);
  UpdateAt(202);
  EXPECT_EQ(popUps, (std::vector<std::string>{"first", "first"}));
  // The second event begins at 300, and the 30 points of the first must not come along.
  UpdateAt(301);
  EXPECT_EQ(points.EventPoints(), 0);
}

// An invitation held back by a requirement is not used up. The update at level 1 shows nothing,
// the first one at level 2 invites, and the next stays silent.
TEST_F(UserEventPointsTest, InvitesOnceHeCanTakePart) {
  now = UnixMsToDateTime(150);
  SetLive(context, EventBetween("first", 100, 200, "participationRequirements: 'castle-level-2'"));
  Sync("");
  World().castleLevel = 1;
  UpdateAt(150);
  EXPECT_TRUE(popUps.empty());
  World().castleLevel = 2;
  UpdateAt(160);
  UpdateAt(170);
  EXPECT_EQ(popUps, std::vector<std::string>{"first"});
}

// In an alliance event the sync can bring points that others have scored, so points alone don't
// prove that he knows of the event. "new" has 5 points before it even begins and still gets its
// invitation at 201.
TEST_F(UserEventPointsTest, InvitesToAnEventInWhichOnlyHisAllianceHasScored) {
  now = UnixMsToDateTime(150);
  SetLive(context, EventBetween("known", 100, 200, "eventType: PointsEventType_Alliance") +
                       EventBetween("new", 200, 300, "eventType: PointsEventType_Alliance"));
  Sync(R"(pointsEventParticipations { eventId: "known" points: 70 }
          pointsEventParticipations { eventId: "new" points: 5 })");
  // The login at 120 lies after the start of "known" at 100 and before the start of "new" at 200.
  // So at 150 nothing pops up for "known", and at 201 its result comes ahead of the invitation to
  // "new".
  user.lastLoginTime = 120;
  user.JoinAlliance(context.Alliances().GetOrCreate("league", "The League"), nullptr);
  UpdateAt(150);
  EXPECT_TRUE(popUps.empty());
  UpdateAt(201);
  EXPECT_EQ(popUps, (std::vector<std::string>{"known", "new"})) << "how the one has ended, too";
}

// Leaving the alliance takes the 70 points of its event from him and leaves the 5 of the event
// that he plays for himself.
TEST_F(UserEventPointsTest, WhatHisAllianceHasScoredStaysWithIt) {
  SetLive(context, EventBetween("first", 100, 200, "eventType: PointsEventType_Alliance") +
                       EventBetween("own", 100, 200));
  Sync(R"(pointsEventParticipations { eventId: "first" points: 70 }
          pointsEventParticipations { eventId: "own" points: 5 })");
  user.JoinAlliance(context.Alliances().GetOrCreate("league", "The League"), nullptr);
  user.SetAllianceMembership(nullptr);
  EXPECT_EQ(points.PointsIn("first"), 0);
  EXPECT_EQ(points.PointsIn("own"), 5);
  // This sync brings the 70 points again while he is in no alliance. The event is over at 201, yet
  // its result must not pop up.
  Sync(R"(pointsEventParticipations { eventId: "first" points: 70 })");
  UpdateAt(201);
  EXPECT_TRUE(popUps.empty()) << "another login doesn't bring its result either";
}

// The event runs before he joins, and the update at 150 finds him without an alliance. Joining
// makes the next update invite him, although the alliance has 70 points already.
TEST_F(UserEventPointsTest, InvitesWhoJoinsAnAllianceToItsEvent) {
  now = UnixMsToDateTime(150);
  SetLive(context, EventBetween("first", 100, 200, "eventType: PointsEventType_Alliance"));
  Sync("");
  user.lastLoginTime = 120;
  UpdateAt(150);
  user.JoinAlliance(context.Alliances().GetOrCreate("league", "The League"), nullptr);
  points.PopulateFromTOs({{.eventId = "first", .points = 70}});
  UpdateAt(160);
  EXPECT_EQ(popUps, std::vector<std::string>{"first"});
}

TEST_F(UserEventPointsTest, NoPointsOfAnEventCountInTheNext) {
  // Delivers a score as live news from the server. The id joins event and score, as in "first70",
  // which keeps the ids within this test distinct.
  const auto tell = [&](const std::string& eventId, int32_t score) {
    commands::NotificationTO news{.id = eventId + std::to_string(score),
                                  .type = commands::NotificationType::PointsEventChanged};
    news.pointsEventChange.Ensure().eventParticipation =
        model::PointsEventParticipationTO{.eventId = eventId, .points = score};
    context.Notifications().Add(news, NotificationPeriod::Live);
  };
  now = UnixMsToDateTime(150);
  SetLive(context, EventBetween("first", 100, 200) +
                       EventBetween("second", 200, 300,
                                    "maxEventRunThroughs: 1 "
                                    "totaliserRewards { eventPointsRequired: 50 }") +
                       EventBetween("third", 300, 400));
  Sync("");
  UpdateAt(150);
  tell("first", 70);
  ASSERT_EQ(points.EventPoints(), 70);

  // Update moves on to the second event. Were the 70 points kept, they would exceed the 50 that
  // its single run-through needs.
  UpdateAt(201);
  EXPECT_EQ(points.EventPoints(), 0) << "though they would fill its totaliser";
  tell("second", 5);
  // News is filed under the event that it names. The 80 goes to the first event, which is over,
  // while the current one keeps its 5.
  tell("first", 80);
  EXPECT_EQ(points.EventPoints(), 5) << "after late news of the first";
  EXPECT_EQ(points.PointsIn("first"), 80) << "which its result counts";

  // Only the clock moves here, without Update. The news itself has to bring about the change to
  // the third event, and the 5 points of the second must be filed before the 9 arrive.
  now = UnixMsToDateTime(310);  // in a battle, where no event begins for him
  tell("third", 9);
  EXPECT_EQ(points.PointsIn("second"), 5);
  EXPECT_EQ(points.EventPoints(), 9);

  // The third event ended at 400 and the config doesn't know "fourth" yet. Its 3 points must not
  // overwrite the 9 of the third, and they must be kept until the new config makes "fourth"
  // current.
  now = UnixMsToDateTime(410);
  tell("fourth", 3);
  EXPECT_EQ(points.PointsIn("third"), 9) << "after news of one that the live config lacks";
  SetLive(context, EventBetween("fourth", 400, 500));
  EXPECT_EQ(points.EventPoints(), 3);
}

TEST_F(UserEventPointsTest, ShowsAResultThatWaitedUntilTheNextEventHadBegun) {
  // Keeps every callback meant for the home base until ShowAll, as if the player were busy
  // elsewhere. Priorities are ignored, so the callbacks run strictly in the order in which they
  // were queued.
  struct SlowUi : PlayerUi {
    void QueueHomeBase(std::function<void()> callback, std::string_view, Priority) override {
      waiting.push_back(std::move(callback));
    }
    void ShowAll() {
      while (!waiting.empty()) {
        // Taken out of the queue before it is called, because a callback may queue another one.
        // The loop goes on until those have run as well.
        const auto next = std::move(waiting.front());
        waiting.pop_front();
        next();
      }
    }
    std::deque<std::function<void()>> waiting;
  };
  auto* ui = new SlowUi;
  // The port takes over ownership; the raw pointer is kept for the calls below and stays valid
  // while the port holds this object.
  context.ports.ui.reset(ui);
  now = UnixMsToDateTime(150);
  SetLive(context, EventBetween("first", 100, 200) + EventBetween("second", 200, 300));
  Sync("");
  UpdateAt(150);
  // The invitation is still waiting when he scores. It has to check again at the moment of showing
  // and then drop itself.
  points.Add(30);
  ui->ShowAll();
  EXPECT_TRUE(popUps.empty()) << "an invitation to what he has begun in the meantime";
  UpdateAt(201);
  ASSERT_EQ(points.EventPoints(), 0);
  // Queued after the update at 201. As "second" comes out behind it, the invitation to the second
  // event must have been queued while ShowAll was running, after the result of the first had its
  // turn.
  ui->QueueHomeBase([&] { popUps.push_back("other news"); }, "", {});
  ui->ShowAll();
  EXPECT_EQ(popUps, (std::vector<std::string>{"first", "other news", "second"}));
}

TEST_F(UserEventPointsTest, TellsNobodyOfAResultThatHeHasSeen) {
  now = UnixMsToDateTime(150);
  SetLive(context, EventBetween("first", 100, 200) + EventBetween("second", 200, 300));
  Sync("");
  UpdateAt(150);
  points.Add(30);
  // Removes the invitation to the first event, so that the list holds just what follows the
  // marking.
  popUps.clear();
  user.EventNews().MarkResultSeen(
      context.Live().pointsEvents.front());  // in the invitation, which was still open
  UpdateAt(201);
  EXPECT_EQ(popUps, std::vector<std::string>{"second"});
}

// Two events overlap: "long" runs from 100 to 400 and "short" covers it from 200 to 300. The
// points and rewards of "long" must be set aside at 201 and come back at 301.
TEST_F(UserEventPointsTest, GoesOnWithAnEventThatAnotherHasCovered) {
  now = UnixMsToDateTime(150);
  SetLive(context, EventBetween("short", 200, 300) + EventBetween("long", 100, 400));
  Sync("");
  UpdateAt(150);
  points.Add(30);
  const UserEventPointsRewards& rewards = user.EventPointsRewards();
  user.EventPointsRewards().AddReward("crate", now);
  // A copy is needed, as UpdateAt changes now. The time given to AddReward decides which event the
  // reward belongs to: 150 lies before "short", so the crate counts for "long" and makes 2 there.
  const DateTime beforeTheShort = now;
  UpdateAt(201);
  EXPECT_EQ(points.EventPoints(), 0);
  user.EventPointsRewards().AddReward("crate", beforeTheShort);  // he hears of it late
  EXPECT_EQ(rewards.AmountOfReward("crate"), 0);
  // These 5 points belong to "short". At 301 "long" returns with its own 30, not with 35.
  points.Add(5);
  UpdateAt(301);
  EXPECT_EQ(points.EventPoints(), 30);
  EXPECT_EQ(rewards.AmountOfReward("crate"), 2);
}

// At 260 no event is running and the points of the finished one are still shown. They must go when
// the next begins at 300, even though he never saw the first one end.
TEST_F(UserEventPointsTest, NoPointsOfAnEventThatWasOverAtTheLoginCountInTheNext) {
  now = UnixMsToDateTime(250);
  SetLive(context, EventBetween("first", 100, 200) + EventBetween("second", 300, 400));
  Sync(R"(pointsEventParticipations { eventId: "first" points: 70 })");
  UpdateAt(260);
  ASSERT_EQ(points.EventPoints(), 70);
  UpdateAt(301);
  EXPECT_EQ(points.EventPoints(), 0);
}

TEST_F(UserEventPointsTest, ShowsTheResultOfAnEventThatEndedSinceTheLastLogin) {
  struct Case {
    int64_t now;
    int64_t lastLogin;
    std::string score;
    // Counts all pop-ups so far, since popUps isn't cleared between the cases. The last case
    // expects 2 because it adds one to the 1 before it.
    size_t shown;
  };
  // The ended event finishes at 200. A login at 250 came after that, so nothing is shown; with a
  // login at 150 the result is shown if he has points, and 0 points are not enough.
  const Case cases[] = {
      {350, 250, "5", 0},
      {350, 150, "0", 0},
      {350, 150, "5", 1},
      {250, 150, "6", 2},  // before the next one begins
  };
  for (const auto& [time, lastLogin, score, shown] : cases) {
    now = UnixMsToDateTime(time);
    // Each case gets its own id, such as "ended150-5", so that what one case has shown can't
    // silence the next.
    const std::string ended = "ended" + std::to_string(lastLogin) + "-" + score;
    Sync("pointsEventParticipations { eventId: '" + ended + "' points: " + score + " }" +
         "pointsEventParticipations { eventId: 'running' points: 7 }");
    user.lastLoginTime = lastLogin;
    SetLive(context, EventBetween(ended, 100, 200) + EventBetween("running", 300, 400));
    points.Update();
    EXPECT_EQ(popUps.size(), shown);
  }
}

// The times are in the hundred thousands because EventToldTime counts whole seconds: 90 there
// stands for 90'000 ms.
TEST_F(UserEventPointsTest, ShowsAResultThatHeMissedAtTheLastLogin) {
  now = UnixMsToDateTime(350'000);
  Sync("pointsEventParticipations { eventId: 'ended' points: 5 }");
  user.lastLoginTime = 250'000;
  SetLive(context, EventBetween("ended", 100'000, 200'000));
  points.Update();
  EXPECT_EQ(popUps.size(), 0u) << "nothing says that he missed any";
  // Says that he was last told of results at 90 s. The event ended at 200 s, so its result is due
  // although the login at 250 s came later. "without-him" ended later still but has no points of
  // his, hence one pop-up and not two.
  user.RoosterData().SetRoosterCount(RoosterType::EventToldTime, 90);
  SetLive(context,
          EventBetween("ended", 100'000, 200'000) + EventBetween("without-him", 210'000, 300'000));
  points.Update();
  EXPECT_EQ(popUps.size(), 1u);
  user.EventNews().MarkResultSeen(context.Live().pointsEvents.front());
  // The end of the event that he has seen, 200'000 ms, is stored as 200 s.
  EXPECT_EQ(user.RoosterData().GetRoosterValue(RoosterType::EventToldTime), 200);
}

TEST_F(UserEventPointsTest, ShowsTheResultOfHisFirstEventThoughHeWasAwayWhenItEnded) {
  now = UnixMsToDateTime(150'000);
  SetLive(context, EventBetween("first", 100'000, 200'000));
  Sync("");
  UpdateAt(150'000);
  points.Add(5);
  UpdateAt(151'000);
  popUps.clear();
  // What he saves after his first points has to carry enough for the next login to know that the
  // result is still owed.
  const model::PlayerTO kept = user.PopulateToTO();

  // A second player with his own clock and no memory of the first; he gets everything from the
  // saved player and the sync. By the time of his login alone, 250'000, the event that ended at
  // 200'000 would count as seen.
  DemoPlayer again;
  again.now = UnixMsToDateTime(250'000);
  commands::RespSync sync;
  sync.player = kept;
  sync.pointsEventParticipations = {{.eventId = "first", .points = 5}};
  SetLive(again.context, EventBetween("first", 100'000, 200'000));
  again.user.PopulateFromSync(sync);
  again.user.lastLoginTime = 250'000;  // some servers say that of this login
  const Subscription onResult = again.user.EventNews().popUpDue.Subscribe(
      [this](const auto& event) { popUps.push_back(event.id); });
  again.user.EventPoints().Update();
  EXPECT_EQ(popUps, std::vector<std::string>{"first"});
}

// No event runs at 50 or 90, so the raid has to be noticed by a plain update once it begins at
// 100. That same update hands out the 2 tokens of its config.
TEST_F(UserEventPointsTest, NoticesARaidThatBeginsWhileNoneRan) {
  now = UnixMsToDateTime(50);
  SetLive(context, EventBetween("raid", 100, 200,
                                "allianceRaidConfig { seededRaidTokens: 2 } "
                                "allianceRaidBases { id: 'fort' }"));
  Sync("");
  UpdateAt(90);
  EXPECT_TRUE(popUps.empty());
  UpdateAt(101);
  EXPECT_EQ(popUps, std::vector<std::string>{"raid"});
  EXPECT_EQ(user.resources.Get(config::ResourceType::AllianceRaidToken), 2);
}

// The one "a" on record fills the limit of 1 in the first event. At 201 the count starts again
// from 0 and the total follows the second event's limit of 3.
TEST_F(UserEventPointsTest, CountsThePrizesOfEachEventAnew) {
  now = UnixMsToDateTime(150);
  SetLive(context, EventBetween("first", 100, 200, "maxEventRunThroughs: 1") +
                       EventBetween("second", 200, 300, "maxEventRunThroughs: 3"));
  Sync(R"(eventRewardRecord { eventId: "first" rewards { rewardId: "a" count: 1 } })");
  UpdateAt(150);
  UserEventPointsRewards& rewards = user.EventPointsRewards();
  EXPECT_FALSE(rewards.CanEarnMoreTotalizerRewards("a"));
  UpdateAt(201);
  EXPECT_EQ(rewards.AmountOfReward("a"), 0);
  EXPECT_EQ(rewards.PrestigeTotal(), 3);
}

TEST_F(UserEventPointsTest, SeedsTheTokensOnceForARaidAndKeepsItsBases) {
  SetLive(context, EndlessRaid());
  Sync("");
  points.Update();
  EXPECT_EQ(user.resources.Get(config::ResourceType::AllianceRaidToken), 2);
  // One token is spent so that a second seeding would show: the count must remain 1 after the same
  // raid is set again.
  user.resources.Spend(config::ResourceType::AllianceRaidToken, 1);
  SetLive(context, EndlessRaid());
  EXPECT_EQ(user.resources.Get(config::ResourceType::AllianceRaidToken), 1);

  // Requests made during the setup are left out of the count. The three calls below are gathered
  // into one request, which is sent by the time the delayed work has advanced by 0.1.
  Server().statsRequests = 0;
  for (int news = 0; news < 3; ++news) points.GetUpdatedAllianceRaidStats("endless");
  context.delayed.Advance(0.1);
  EXPECT_EQ(Server().statsRequests, 1);

  points.InitAllianceRaidBaseStats(
      {FromText<model::AllianceRaidBaseStatTO>(R"(id: "fort" pointsRemaining: 70 locked: true)")});
  EXPECT_EQ(points.GetAllianceRaidBaseStats("fort").pointsRemaining, 70);
  // A list without the fort means that nobody has attacked it, so its earlier 70 points and its
  // lock must give way to the full 500, unlocked.
  points.InitAllianceRaidBaseStats({});
  EXPECT_EQ(points.GetAllianceRaidBaseStats("fort").pointsRemaining, 500) << "untouched";
  EXPECT_FALSE(points.GetAllianceRaidBaseStats("fort").locked);
}

// The first question goes to the server, the second is answered from memory with the same 3.
// Adding a point makes that answer stale, so the third question sends request number two, and its
// failure arrives as -1.
TEST_F(UserEventPointsTest, RemembersThePlaceOfTheAllianceUntilThePointsChange) {
  SetLive(context, EndlessEvent());
  std::vector<int32_t> ranks;
  const auto ask = [&] {
    return points.EnsureMyAllianceLeaderboardEntry(
        [&](const AllianceEntry* entry) { ranks.push_back(entry ? entry->rank : -1); });
  };
  const auto third = FromText<AllianceEntry>("rank: 3");

  Subscription waiting = ask();
  Server().entryReply.Raise(&third);
  waiting = ask();
  points.Add(1);
  waiting = ask();
  Server().entryReply.Raise(nullptr);

  EXPECT_EQ(ranks, (std::vector{3, 3, -1}));
  EXPECT_EQ(Server().requests, 2);
}

TEST_F(UserEventPointsTest, AsksForTheLastPlaceOfTheAllianceOnceTheEventIsOver) {
  DrivenDeviceClock device;
  now = UnixMsToDateTime(150);
  SetLive(context, EventBetween("cup", 100, 200));
  const auto entry = FromText<AllianceEntry>("rank: 3");
  Subscription waiting;
  for (const int64_t time : {150, 190, 210, 290}) {
    // The device clock moves in step with the game's time. The difference has to be taken before
    // now is changed; in the first round it is 0.
    device.Advance(UnixMsToDateTime(time) - now);
    now = UnixMsToDateTime(time);
    // The answer of 150 still serves at 190. The event ends at 200, so 210 has to ask once more
    // for the final place, and 290 can use that answer.
    waiting = points.EnsureMyAllianceLeaderboardEntry([](const AllianceEntry*) {});
    Server().entryReply.Raise(&entry);
  }
  EXPECT_EQ(Server().requests, 2) << "at 150 and 210";
}

// Puts the user into an alliance of three: himself, "ada" and "bo". The members below are
// initialised before the constructor body runs, so alliance can be used in it.
struct UserEventContributionsTest : UserEventPointsTest {
  UserEventContributionsTest() {
    user.clide = "me";
    user.JoinAlliance(alliance, nullptr);
    alliance.Members().FindOrCreate("ada");
    alliance.Members().FindOrCreate("bo");
  }
  Subscription Ask() {
    return board.GetContributions([this](const Board* answer) { Note(answer); });
  }
  // Turns an answer into one line of text, such as "1bo 2ada 3me ", or "offline" for a null board,
  // so that order and content can be compared together.
  void Note(const Board* answer) {
    std::string& text = seen.emplace_back(answer ? "" : "offline");
    if (!answer) return;
    for (const auto& row : answer->items) text += std::to_string(row.position) + row.clide + " ";
  }

  Alliance& alliance = context.Alliances().GetOrCreate("league", "The League");
  UserEventContributions& board = points.GetContributions("endless");
  // The two are level on score, so score2 puts "bo" first. "me" is missing here, and the answer
  // still lists him, in third place.
  const Board scorers = FromText<Board>(R"(items { clide: "ada" score: 5 score2: 1 }
                                           items { clide: "bo" score: 5 score2: 2 })");
  std::vector<std::string> seen;
};

TEST_F(UserEventContributionsTest, AnswersAllWithOneRequestAndKeepsTheBoardSorted) {
  const Subscription first = Ask(), second = Ask();
  (void)Ask();  // this one loses interest
  Server().boardReply.Raise(&scorers);
  // Subscribed after the first answer, so that seen gets only what the update below sets off. With
  // 9 points "me" passes the two who have 5, and the third question finds that new order in
  // memory.
  const Subscription updates = board.leaderboardUpdated.Subscribe([&](auto& to) { Note(&to); });
  board.ContributorUpdate("me", 9);
  const Subscription third = Ask();

  EXPECT_EQ(seen, (std::vector<std::string>{"1bo 2ada 3me ", "1bo 2ada 3me ", "1me 2bo 3ada ",
                                            "1me 2bo 3ada "}));
  EXPECT_EQ(Server().requests, 1);
}

// The reply to the old question arrives after the change of alliance. It must neither be shown nor
// be kept: the second question gets the server's null instead of the remembered scorers.
TEST_F(UserEventContributionsTest, TheFormerAlliancesBoardIsNotTakenForTheNewOnes) {
  Subscription waiting = Ask();
  user.JoinAlliance(context.Alliances().GetOrCreate("other", "The Others"), nullptr);
  Server().boardReply.Raise(&scorers);
  waiting = Ask();
  Server().boardReply.Raise(nullptr);
  EXPECT_EQ(seen, (std::vector<std::string>{"offline", "offline"}));
}

TEST_F(UserEventContributionsTest, CanBeAskedAgainAfterAFailureAndFromInsideItsNews) {
  Subscription waiting = Ask();
  Server().boardReply.Raise(nullptr);
  waiting = Ask();
  Server().boardReply.Raise(&scorers);

  // Asks again from inside the callback, which also replaces the subscription held in waiting. An
  // update for someone who isn't on the board and the removal of a member both make the board out
  // of date.
  const Subscription news = board.leaderboardOutOfDate.Subscribe([&] { waiting = Ask(); });
  board.ContributorUpdate("stranger", 1);
  Server().boardReply.Raise(&scorers);
  alliance.Members().Remove(*alliance.Members().Find("bo"));

  EXPECT_EQ(seen, (std::vector<std::string>{"offline", "1bo 2ada 3me ", "1bo 2ada 3me "}));
  // One request failed, one succeeded, and each of the two pieces of news caused another. The last
  // is never answered, which is why seen has only three entries.
  EXPECT_EQ(Server().requests, 4);
}

}  // namespace
}  // namespace vorn

/*
 * Drives a ContestPlayer through the stages of war, cup, league and elite mode and checks what the
 * player is told, which stage is current and what is nudged or tracked. States arrive by several
 * roads: as live notifications, as missed or waiting ones passed on by a sync, inside a profile
 * sync, or through the fixture's Load and Live. After each, LookUp gives as one string what the
 * player has seen and heard, and that is compared with the expected text. Live news moves the
 * contest and is announced, a loaded state moves it silently, and replayed news is announced
 * without moving it.
 */
#include "model/contests/user_contests.h"

#include <gtest/gtest.h>

#include "foundation/logging/captured_log.h"
#include "model/contests/contest_fixture.h"
#include "model/contests/finished_pvp_battle.h"
#include "model/contests/kingdom_league_stages.h"
#include "model/contests/war_stages.h"
#include "model/notifications/notifications_manager.h"
#include "model/profile/player_stats.h"
#include "model/profile/user_rooster_data.h"
#include "records/net/base_ops.h"

namespace vorn {
namespace {

using namespace std::chrono_literals;
using config::ContestType;
using Nudges = std::vector<std::string>;

// Makes the live news of a stage. The number serves as both id and timestamp, so a caller that
// counts upwards gets distinct notifications in rising order of time, even when they carry the
// same state.
commands::NotificationTO StageChange(model::ContestTO state, int number) {
  commands::NotificationTO to;
  to.id = std::to_string(number);
  to.timestamp = number;
  to.type = commands::NotificationType::ContestStageChange;
  to.contestStateChange = std::move(state);
  return to;
}

// One contest with its stages in the order in which they are played. Both story tests walk the
// same steps but compare a different news field, because a replay can announce less or more than
// live news.
struct ContestStory {
  struct Step {
    std::string stage;
    // A view, so the text must outlive the story.
    std::string_view progress;
    // What LookUp gives when the stage is told live, right after the stage before it. Empty when
    // the stage is entered without a word.
    std::string newsLive;
    // What it gives when the same news comes through a sync while the current stage stays idle.
    // Waiting for a war, for example, then leaves its chat line but no longer opens [main].
    std::string newsReplayed;
  };
  std::string contest;
  ContestType type;
  std::vector<Step> steps;
};

std::vector<ContestStory> ContestStories() {
  // Static because the steps keep views of these strings, which would dangle after the return if
  // the strings were locals.
  static const std::string day1 = EliteDay(1), day2 = EliteDay(2);
  return {
      {"war",
       ContestType::War,
       {{"waiting", "", "'chat-war-waiting' [main]", "'chat-war-waiting'"},
        {"pre", kWarProgress, "'chat-war-prep' [main]", "'chat-war-prep' [main]"},
        {"fight", kWarProgress, "contest.start [war-cry]", "contest.start [war-cry]"},
        {"post", kWarProgress, "contest.end 'chat-war-lost-tied'",
         "contest.end 'chat-war-lost-tied'"},
        {"finished", kWarProgress, "", ""}}},
      {"cup",
       ContestType::PersonalTournament,
       {{"fight", kCupProgress, "contest.start", "contest.start"},
        {"post", kCupProgress, "contest.end [podium]", "contest.end [podium]"},
        {"finished", "", "", ""}}},
      {"league",
       ContestType::KingdomLeague,
       {{"waiting", "", "'chat-kingdomleague-waiting' [main]", "'chat-kingdomleague-waiting'"},
        {"fight", kLeagueProgress, "contest.start", "contest.start"},
        {"post", kLeagueProgress, "contest.end [podium]", "contest.end [podium]"},
        {"finished", "", "", ""}}},
      {"elite",
       ContestType::EliteMode,
       {{"day1", day1, "[dawn]", "[won] [dawn]"},
        {"day2", day2, "[won] [dawn]", "[won] [dawn]"},
        {"post", day2, "[lost]", "[lost]"},
        {"finished", "", "", ""}}},
  };
}

// The league's result is only for those who fought in its last war.
void PrepareFor(const ContestStory& story, ContestPlayer& player) {
  // Loading is silent, so the finished war adds nothing to the news that the first league step is
  // compared with.
  if (story.contest == "league") player.Load(player.State("war", "finished", kWarProgress));
}

// Tells each stage twice and expects one change and one announcement. The war has 5 steps, so 10
// notifications must give 5 changes.
TEST(UserContests, EachContestGoesThroughItsStagesLiveAndHearsOfEachOnce) {
  CapturedLog log;
  for (const ContestStory& story : ContestStories()) {
    ContestPlayer player;
    PrepareFor(story, player);
    int changes = 0, number = 0;
    // Counts changes of the contest under test alone. It subscribes after PrepareFor, so the war
    // loaded for the league is not heard here.
    const Subscription onChange = player.Contests().stageChanged.Subscribe(
        [&](ContestType type) { changes += type == story.type; });

    for (const ContestStory::Step& step : story.steps) {
      SCOPED_TRACE(story.contest + " " + step.stage);
      ContestStageBase* successor = nullptr;
      // Subscribes anew in each step, because each stage has its own event and the one subscribed
      // to before has been replaced by then.
      const Subscription onOut =
          player.Contests().Get(story.type).transitionedOut.Subscribe([&](ContestStageBase& next) {
            successor = &next;
          });
      const model::ContestTO state = player.State(story.contest, step.stage, step.progress);
      // The second notification has a new number, so it is not simply the same notification again.
      // It is the unchanged state that has to keep it from being announced or counted twice.
      for (int again = 0; again < 2; ++again) {
        player.context.Notifications().Add(StageChange(state, ++number), NotificationPeriod::Live);
      }
      EXPECT_EQ(player.LookUp(), step.newsLive);
      // An assertion that ends the test, since the next lines go through the pointer, which stays
      // null if no transition took place.
      ASSERT_EQ(successor, &player.Contests().Get(story.type));
      EXPECT_EQ(successor->StageTemplate().id, step.stage);
      EXPECT_EQ(successor->Id(), state.id);
    }
    EXPECT_EQ(changes, std::ssize(story.steps));
  }
}

// Sends the same steps through a sync, either as missed notifications or as live ones that came
// while the context had no user. In both cases the news is told at the sync, while the stage, the
// honour and the nudges stay as they were.
TEST(UserContests, WhatWasMissedOrToldBeforeASyncIsToldAtItAndChangesNothing) {
  CapturedLog log;
  for (const ContestStory& story : ContestStories()) {
    for (const bool toldBefore : {false, true}) {
      ContestPlayer player;
      PrepareFor(story, player);
      // An amount to compare with at the end, so that a replayed stage that touched the honour
      // would show.
      player.user.resources.Set(config::ResourceType::Honour, 1100);
      // Taken before any news arrives. That it is still current after the last step proves that no
      // replayed state has replaced it.
      const ContestStageBase& idle = player.Contests().Get(story.type);
      int number = 0;
      for (const ContestStory::Step& step : story.steps) {
        commands::RespSync sync;
        commands::NotificationTO news =
            StageChange(player.State(story.contest, step.stage, step.progress), ++number);
        // Without a user the live notification has to wait. The user is put back before the sync,
        // which is empty in this case and serves just to let the waiting news out.
        if (toldBefore) {
          player.context.user = nullptr;
          player.context.Notifications().Add(std::move(news), NotificationPeriod::Live);
          player.context.user = &player.user;
        } else {
          sync.missedNotifications = {std::move(news)};
        }
        player.context.Notifications().AddFromSync(sync);
        EXPECT_EQ(player.LookUp(), step.newsReplayed) << story.contest << " " << step.stage;
      }
      EXPECT_TRUE(idle.IsCurrent());
      EXPECT_EQ(player.user.resources.Get(config::ResourceType::Honour), 1100);
      EXPECT_EQ(player.TakeNudges(), Nudges());
    }
  }
}

// What waits to be announced keeps its stage usable after the contest is cleared, but goes when
// the profile it belongs to is destroyed.
TEST(UserContests, NewsThatWaitsOutlivesItsStageButNotTheProfile) {
  CapturedLog log;
  ContestPlayer player;
  player.Live(player.State("cup", "post", kCupProgress));
  // Replaces the stage while its news still waits. LookUp must then announce the old stage, whose
  // template is read below through lastAnnounced.
  player.Contests().ClearContest(ContestType::PersonalTournament);
  EXPECT_EQ(player.LookUp(), "contest.end [podium]");
  EXPECT_EQ(player.lastAnnounced->StageTemplate().id, "post");

  // A second profile shares the context. Its news waits on the screen when it is the session's
  // user, giving 1, and not when it is another profile, giving 0.
  for (const bool isSessionUser : {true, false}) {
    auto other = std::make_unique<UserProfile>(player.context);
    player.context.user = isSessionUser ? other.get() : &player.user;
    other->Contests().UpdateState(player.State("cup", "post"), ContestStateUpdatePeriod::Live);
    EXPECT_EQ(player.Screen().waiting.size(), isSessionUser ? 1u : 0u);
    other.reset();
    EXPECT_EQ(player.LookUp(), "contest.end");
  }
}

TEST(UserContests, ASyncIsSilentAndAFinishedWarFindsItsLeagueWhateverTheirOrder) {
  CapturedLog log;
  ContestPlayer player;
  commands::RespSync sync;
  sync.player = player.user.PopulateToTO();
  // The war stands ahead of the league in the list, so it is named before the league it belongs
  // to. CanGoToWarMap must hold all the same once the whole sync is in.
  sync.contest = {player.State("war", "post", kWarProgress), player.State("cup", "post"),
                  player.State("league", "fight", kLeagueProgress)};
  player.user.PopulateFromSync(sync);
  EXPECT_EQ(player.LookUp(), "");
  // Of the three contests the league alone is nudged. A nudge is written as the contest's id, an @
  // and the stage.
  EXPECT_EQ(player.TakeNudges(), Nudges{"the-league@fight"});
  EXPECT_TRUE(player.Contests().War().CanGoToWarMap());
}

// Polls just before and exactly at the end of a stage. The fixture's stages last one hour, so the
// nudge is due at 1 h and not at 1 h less 1 ms.
TEST(UserContests, AStageIsNudgedOnceWhenItIsOver) {
  CapturedLog log;
  struct Case {
    const char* contest;
    const char* stage;
    // When false the state's id is cleared. A war in preparation is then not nudged even when it
    // is over, while the league's last stage still is, with nothing before the @.
    bool hasId;
    Nudges atOnce, afterAnHour;
  };
  const Case cases[] = {
      {"war", "pre", true, {}, {"the-war@pre"}},
      {"war", "pre", false, {}, {}},
      {"war", "waiting", true, {}, {}},          // it has no end
      {"league", "post", false, {"@post"}, {}},  // nor has this, but nothing else would end it
  };
  for (const Case& c : cases) {
    ContestPlayer player;
    model::ContestTO state = player.State(c.contest, c.stage);
    if (!c.hasId) state.id.clear();
    player.Load(state);
    player.now += 1h - 1ms;
    // The stage still has 1 ms to run, so a nudge found here can only come from a stage that is
    // nudged as soon as it is loaded.
    player.user.OnPrePollNotification();
    EXPECT_EQ(player.TakeNudges(), c.atOnce) << c.stage;
    player.now += 1ms;
    player.user.OnPrePollNotification();
    // A second poll at the same time must not repeat the nudge. With a repeat, afterAnHour would
    // hold two entries.
    player.user.OnPrePollNotification();
    EXPECT_EQ(player.TakeNudges(), c.afterAnHour) << c.stage;
  }
  ContestPlayer idle;
  // A contest without a state has nothing to ask about, so even a direct call gives no nudge.
  idle.Contests().KingdomLeague().Nudge();
  EXPECT_EQ(idle.TakeNudges(), Nudges());
}

// The config has neither a contest named regatta nor a war stage named truce. Such states must not
// crash, and nothing is announced for them.
TEST(UserContests, StatesThatTheConfigDoesNotKnow) {
  CapturedLog log;
  ContestPlayer player;
  player.Load(player.State("war", "fight"));
  player.Live(player.State("regatta", "fight"));
  // Word of an unknown stage ahead of a sync leaves the war that is being fought in progress.
  player.Contests().StateEnteredPreSync(player.State("war", "truce"));
  EXPECT_TRUE(player.Contests().War().IsInProgress());

  // The same state told live does end the war, since it has the id of the current one. The contest
  // falls back to idle instead of staying in a stage that the server has left.
  player.Live(player.State("war", "truce"));
  EXPECT_FALSE(player.Contests().War().IsWaitingActiveOrPost());
  EXPECT_EQ(player.LookUp(), "");
  // A type without a contest behind it still gives a stage that reports that type, so callers of
  // Get need no null check.
  EXPECT_EQ(player.Contests().Get(ContestType::Unused3).Type(), ContestType::Unused3);
}

// A late state is recognised by its id. The current contest here is the-war, the-cup or
// the-league, and news of the-last may be announced but must not replace it.
TEST(UserContests, LateWordOfAnotherContestLeavesTheOneThatIsOn) {
  CapturedLog log;
  struct Case {
    const char* contest;
    ContestType type;
    const char* current;
    const char* late;
    std::string_view progress;
    // What is told of the other contest when its state comes live. A lost war leaves its chat line
    // without contest.end here, while the cup's end is announced in full.
    std::string news;
  };
  const Case cases[] = {
      {"war", ContestType::War, "waiting", "finished", "", ""},
      {"war", ContestType::War, "fight", "post", kWarProgress, "'chat-war-lost-tied'"},
      {"war", ContestType::War, "pre", "truce", "", ""},
      {"cup", ContestType::PersonalTournament, "fight", "post", kCupProgress,
       "contest.end [podium]"},
      {"league", ContestType::KingdomLeague, "waiting", "finished", "", ""},
  };
  for (const Case& c : cases) {
    SCOPED_TRACE(std::string(c.contest) + " " + c.late);
    ContestPlayer player;
    model::ContestTO late = player.State(c.contest, c.late, c.progress);
    late.id = "the-last";
    player.Load(player.State(c.contest, c.current));
    // Loaded first, to show that a late state is silent that way, and then told live, when its
    // news is due.
    player.Load(late);
    EXPECT_EQ(player.LookUp(), "");
    player.Live(late);
    EXPECT_EQ(player.LookUp(), c.news);
    EXPECT_EQ(player.Contests().Get(c.type).StageTemplate().id, c.current);
    EXPECT_EQ(player.Contests().Get(c.type).Id(), "the-" + std::string(c.contest));

    // The same kind of news with the contest's own id does end it, so it was the id that held the
    // late state back.
    player.Live(player.State(c.contest, "finished"));
    EXPECT_FALSE(player.Contests().Get(c.type).IsWaitingActiveOrPost()) << "its own end";
  }
}

// Leaving or changing the alliance clears the war and the league, which belong to the alliance,
// and leaves the cup alone.
TEST(UserContests, AnotherAllianceEndsItsContestsButNotThePlayersOwn) {
  CapturedLog log;
  ContestPlayer player;
  for (const char* contest : {"war", "cup", "league"}) player.Load(player.State(contest, "fight"));
  std::vector<ContestType> changed;
  const Subscription onChange =
      player.Contests().stageChanged.Subscribe([&](ContestType type) { changed.push_back(type); });

  player.user.allianceMembershipChanged.Raise();  // as for a new role
  EXPECT_TRUE(changed.empty());
  // Leaving already clears both contests and joining finds nothing more to clear. So the list
  // below holds each type once, with the war ahead of the league.
  player.user.SetAllianceMembership(nullptr);
  player.user.JoinAlliance(player.context.Alliances().GetOrCreate("basalt", "Basalt"), nullptr);
  EXPECT_EQ(changed, (std::vector{ContestType::War, ContestType::KingdomLeague}));
  EXPECT_EQ(player.Contests().War().Id(), "");
  EXPECT_TRUE(player.Contests().Get(ContestType::PersonalTournament).IsInProgress());
}

TEST(UserContests, AContestIsStartedOnceAndOnlyByWhoMayTakePart) {
  CapturedLog log;
  ContestPlayer player;
  std::string sent;
  // Keeps the callback that StartContest hands to its sender, so that the test can play a request
  // that fails later.
  std::function<void()> fail;
  // Gives the id of the contest that was asked for, or an empty string if nothing was sent. The
  // exchange empties the record so that each call is judged alone.
  const auto start = [&](ContestType type) {
    player.Contests().Get(type).StartContest([&](const auto& contest, const auto& onFailed) {
      sent += contest.id + " ";
      fail = onFailed;
    });
    return std::exchange(sent, {});
  };
  // Refused until the player has the age stat that the cup asks for, which the next line sets to
  // 1.
  EXPECT_EQ(start(ContestType::PersonalTournament), "");
  player.user.Stats().SetStat("age", 1);
  EXPECT_EQ(start(ContestType::PersonalTournament), "cup ");
  EXPECT_EQ(start(ContestType::PersonalTournament), "");
  // While the first request is pending a second one sends nothing. The failure releases it, and
  // the cup can be asked for again.
  fail();
  EXPECT_EQ(start(ContestType::PersonalTournament), "cup ");

  EXPECT_EQ(start(ContestType::KingdomLeague), "league ");
  player.Load(player.State("war", "pre"));
  EXPECT_EQ(start(ContestType::KingdomLeague), "");
  player.Load(player.State("war", "finished"));
  EXPECT_TRUE(player.Contests().War().CanStartContest());
  player.Load(player.State("league", "waiting"));
  // A war could be started a moment ago. A league that is merely waiting is enough to forbid it.
  EXPECT_FALSE(player.Contests().War().CanStartContest());
}

TEST(UserContests, AStageKnowsItsTimes) {
  CapturedLog log;
  ContestPlayer player;
  // Taken before the clock moves on, so the stage begins 1.5 s in the past when its state arrives.
  const DateTime start = player.now;
  player.now += 1500ms;
  player.Live(ContestState("war", "fight", start));
  const ContestStageBase& war = player.Contests().War();
  // The fight ends 1 h after its start, and the end of the whole contest lies another hour beyond
  // that.
  EXPECT_EQ(war.CalcFinalEndTime(), start + 2h);
  EXPECT_EQ(player.lastTracked.at("pv_contest_phase"), "ContestStageInProgress");
  // In seconds: 3600 for the stage less the 1.5 already gone. The end time in the next line is in
  // milliseconds, 1700000000000 + 3600000.
  EXPECT_EQ(player.lastTracked.at("pv_contest_phase_time_remaining"), "3598.5");
  EXPECT_EQ(player.lastTracked.at("pv_contest_end_time"), "1700003600000");
  ContestPlayer longer;
  model::ContestTO state = ContestState("war", "fight", start);
  // Two hours after the start. An end named by the server takes precedence over the one reckoned
  // from the stage's length.
  state.expectedStageEndTime = 1'700'007'200'000;
  longer.Live(state);
  EXPECT_EQ(longer.lastTracked.at("pv_contest_end_time"), "1700007200000");

  // The same stage told again with a start of zero no longer expires, but the start known before
  // is kept.
  player.Live(ContestState("war", "fight", UnixMsToDateTime(0)));
  EXPECT_FALSE(war.HasExpireTime());
  EXPECT_EQ(war.StartTime(), start);
}

}  // namespace
}  // namespace vorn

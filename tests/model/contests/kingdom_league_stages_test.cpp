/*
 * Checks the league's table and fixtures, the nudge that follows a finished war, and how a result
 * is announced. The league leans on the state of "war", so the tests feed in both contests, and
 * the order in which they do so matters.
 */
#include "model/contests/kingdom_league_stages.h"

#include <gtest/gtest.h>

#include "foundation/logging/captured_log.h"
#include "model/contests/contest_fixture.h"

namespace vorn {
namespace {

TEST(KingdomLeague, NewsOfAnAllianceMovesItAndScoresInTodaysMatch) {
  CapturedLog log;
  ContestPlayer player;
  player.Load(player.State("league", "fight", kLeagueProgress));
  KingdomLeagueStage& league = player.Contests().KingdomLeague();
  // Amber and basalt tie on wins and raid points, and basalt was faster, 4 seconds to 9. Chalk's
  // 90 raid points do not make up for its missing win.
  EXPECT_EQ(league.GetPositionIndex("amber"), 1);
  EXPECT_EQ(league.GetPositionIndex("chalk"), 2);
  // A round takes as long as the war's pre, fight and post stages, an hour each.
  EXPECT_EQ(league.GetStartDateForFixtureDay(2), player.now + 2 * std::chrono::hours(3));

  league.UpdateProgress(FromText<model::ContestParticipantUpdateTO>(
      R"(contestId: "the-league" participantId: "amber" klProgress { wins: 1 totalRaidPoints: 37 currentRaidPoints: 7 })"));
  EXPECT_EQ(league.GetPositionIndex("amber"), 0);
  // Fixtures are sorted by round, though the text lists round 2 first. The 7 goes only to the
  // current round, where amber is the second participant.
  EXPECT_EQ(league.Fixtures()[0].fixtures[0].score1, 0);
  EXPECT_EQ(league.Fixtures()[1].fixtures[0].score2, 7);
}

TEST(KingdomLeague, IsNudgedOnceInEachRoundWhoseWarIsOver) {
  CapturedLog log;
  ContestPlayer player;
  for (const char* round : {"1", "2"}) {
    player.Live(player.State(
        "league", "fight", "klProgress { fixtures { currentRound: " + std::string(round) + "} }"));
    player.Live(player.State("war", "fight"));
    EXPECT_TRUE(player.TakeNudges().empty());
    player.Live(player.State("war", "post"));
    // "post" has already brought the nudge, so "finished" must not add another.
    player.Live(player.State("war", "finished"));
    EXPECT_EQ(player.TakeNudges().size(), 1u);
  }
}

TEST(KingdomLeague, AResultThatWasMissedFindsItsPromotionAndIsOnlyForThoseWhoFought) {
  CapturedLog log;
  ContestPlayer player;
  const model::ContestTO result = player.State("league", "post", kLeagueProgress);
  player.Contests().StateEnteredPreSync(result);
  EXPECT_EQ(player.LookUp(), "contest.end");

  player.Load(player.State("war", "finished", kWarProgress));
  player.Contests().StateEnteredPreSync(result);
  // The promotion arrives after the result and is matched to it by the contest's id.
  player.Contests().ProcessLeagueChangeNotification({.newLeague = 3, .contestId = result.id});
  ASSERT_EQ(player.LookUp(), "contest.end [podium]");
  const std::string& id = player.lastAnnounced->Id();
  EXPECT_EQ(player.Contests().ConsumeLeagueChangeNotification(id).value().newLeague, 3);
  EXPECT_FALSE(player.Contests().ConsumeLeagueChangeNotification(id));
}

TEST(KingdomLeague, ItsResultComesBeforeTheNextOne) {
  CapturedLog log;
  ContestPlayer player;
  player.Load(player.State("war", "finished", kWarProgress));
  player.Live(player.State("league", "post", kLeagueProgress));
  player.Contests().ProcessLeagueChangeNotification({.contestId = "the-league"});
  player.Live(player.State("league", "waiting"));
  // The chat line is told at once; the two announcements wait, and the result keeps its place
  // before the new stage.
  EXPECT_EQ(player.LookUp(), "contest.end 'chat-kingdomleague-waiting' [podium] [main]");
}

}  // namespace
}  // namespace vorn

// Contests for one player are played to their end, with him there, away, and in a battle when the
// stage ends.
#include "foundation/collections/lists.h"
#include "gateway/game/contests_fixture.h"
#include "model/contests/elite_mode_stages.h"
#include "model/contests/personal_tournament_stages.h"
#include "model/context/player_actions.h"
#include "net/commands/leaderboards/leaderboard_commands.h"

namespace vorn {
namespace {

struct Tournament : ContestsTest {
  // Only for a player who is in the contest, as the progress found is dereferenced unchecked.
  int32_t OwnPoints() {
    const auto& cup = client.User().Contests().PersonalTournament();
    return cup.FindPlayerProgress(client.User().clide)->points;
  }
  // The number of prizes is read from the position he ended on, so the check holds whatever his
  // rank. Taking the announcements empties the string, and what is checked after the login is
  // therefore only what the login itself has brought: no second result, and no further prize.
  void ExpectOneResultAndPrize() {
    EXPECT_EQ(StageOf(config::ContestType::PersonalTournament), "result");
    EXPECT_EQ(TakeAnnouncements(), "result ");
    const auto& cup = client.User().Contests().PersonalTournament();
    const size_t prizes =
        cup.GetRewardsForPosition(cup.GetPositionIndex(client.User().clide)).size();
    EXPECT_EQ(CountRewards(config::RewardSourceType::PersonalTournamentReward), prizes);
    ExpectTheSameAfterALogin();
    EXPECT_EQ(TakeAnnouncements(), "");
    EXPECT_EQ(CountRewards(config::RewardSourceType::PersonalTournamentReward), prizes);
  }
};

TEST_F(Tournament, ScoresTheHonourOfHisNextBattlesAmongEight) {
  Start("tournament");
  const auto& cup = client.User().Contests().PersonalTournament();
  ASSERT_EQ(cup.Progresses().size(), 8u);
  Fight(*FindBattle());
  EXPECT_EQ(OwnPoints(), 10);
  EXPECT_EQ(cup.FindPlayerProgress(client.User().clide)->fightsRemaining, 4);
  // The sum over all eight, himself included. He doesn't fight between the two counts, so a rise
  // can only come from the others.
  const auto countPoints = [&] {
    int32_t points = 0;
    for (const auto& entry : cup.Progresses()) points += entry.points;
    return points;
  };
  const int32_t before = countPoints();
  Poll(50min);
  EXPECT_GT(countPoints(), before) << "the others fight too";
  // A copy, not a reference, so that the standings from before the login are still there to
  // compare with.
  const auto standings = cup.Progresses();
  ExpectTheSameAfterALogin();
  // Asked for anew, as cup was taken before the login.
  EXPECT_EQ(client.User().Contests().PersonalTournament().Progresses()[0].points,
            standings[0].points);
}

TEST_F(Tournament, FriendsWhoEnterTogetherMeet) {
  // Sends the request for another account directly, without a client of its own, and returns the
  // id of the contest that this account was put into.
  const auto enter = [this](gateway::Account& account) {
    const auto reply = client.Send(account,
                                   "requests { type: ReqRepType_StartPersonalTournament "
                                   "startPersonalTournament { contestTemplateId: 'tournament' } }");
    return reply.responses.at(0).startPersonalTournament->contest->id;
  };
  // Looks the contest up at each call, so it also holds after news has come in. Without the
  // written return type the lambda would return a copy.
  const auto cup = [this]() -> const PersonalTournamentStage& {
    return client.User().Contests().PersonalTournament();
  };
  Start("tournament");
  client.Pass(30s);
  gateway::Account mate = client.service.NewAccount("mate");
  EXPECT_EQ(enter(mate), cup().Id());
  Poll();
  EXPECT_TRUE(cup().FindPlayerProgress("mate"));
  // Still eight: the mate has taken a place among them and not added a ninth.
  EXPECT_EQ(cup().Progresses().size(), 8u);

  Fight(*FindBattle());
  // The mate hears of the fight at his own next poll, with the same points that the client shows
  // for its player.
  const auto told = client.Send(mate, "requests { type: ReqRepType_Poll poll {} }");
  const auto* news = Find(told.onlineNotifications, [&](const auto& each) {
    const auto& update = each.contestParticipantUpdate;
    return update && update->participantId == client.User().clide;
  });
  ASSERT_TRUE(news);
  EXPECT_EQ(news->contestParticipantUpdate->ptProgress->points, OwnPoints());

  client.Pass(10min);
  gateway::Account late = client.service.NewAccount("late");
  EXPECT_NE(enter(late), cup().Id()) << "he would have less time than the others";
}

TEST_F(Tournament, EndsOnceWhileHeIsThere) {
  Start("tournament");
  Poll(1h);
  ExpectOneResultAndPrize();
  // An hour of fighting and twenty minutes of waiting, after which he may enter again.
  Poll(20min);
  EXPECT_TRUE(client.User().Contests().PersonalTournament().CanStartContest());
}

TEST_F(Tournament, EndsOnceWhileHeIsAway) {
  Start("tournament");
  client.Pass(1h);
  LogIn();
  ExpectOneResultAndPrize();
  // Long past the wait as well, and the result that he has already heard isn't announced again.
  client.Pass(24h);
  LogIn();
  EXPECT_EQ(TakeAnnouncements(), "");
  EXPECT_TRUE(client.User().Contests().PersonalTournament().CanStartContest());
}

TEST_F(Tournament, ABattleThatOutlastsItScoresNothing) {
  Start("tournament");
  // Found while the contest runs but fought an hour later, when it is over.
  const auto battle = FindBattle();
  client.Pass(1h);
  Fight(*battle);
  EXPECT_EQ(OwnPoints(), 0);
  ExpectOneResultAndPrize();
}

TEST_F(Tournament, TheNextOneCanBePaidForAlsoWhenTheWaitHasJustEnded) {
  // With ten minutes left, 20 - 10 = 10 minutes pass and the payment cuts a real wait short. With
  // none left, all 20 pass and there is nothing more to skip, yet the batch must still go through.
  for (const TimeSpan left : {TimeSpan(10min), TimeSpan(0s)}) {
    Start("tournament");
    Poll(1h);
    const std::string first = client.User().Contests().PersonalTournament().Id();
    client.Pass(20min - left);
    // Only enqueued. The flush within Start sends it together with the entry, so the payment has
    // to come first.
    PayToSkipContestCommand::TryAndEnqueue(client.Online(),
                                           config::ContestType::PersonalTournament);
    Start("tournament");  // in the same batch
    Poll();
    EXPECT_EQ(StageOf(config::ContestType::PersonalTournament), "fight");
    EXPECT_NE(client.User().Contests().PersonalTournament().Id(), first);
    ExpectTheSameAfterALogin();
    // Longer than the hour of the second contest and its twenty minutes of waiting, so the next
    // pass can enter afresh.
    client.Pass(2h);
    LogIn();
  }
}

struct EliteMode : ContestsTest {
  // The honour is set at the client and then copied into the account, since the server keeps its
  // own stock and the login would otherwise bring back the old one. The flush comes first, so that
  // no waiting step is applied on top of the copied state.
  void Enter(int32_t honour) {
    client.Flush();
    client.User().resources.Set(ResourceType::Honour, honour);
    client.account.player = client.User().PopulateToTO();
    LogIn();
    Start("elite");
  }
  // His own, and none where he isn't on the board: honour and days on those of the elite mode.
  std::pair<int32_t, int32_t> ScoresOn(config::LeaderboardType type) {
    const auto board = GetLeaderboardCommand::Request(client.Online(), type);
    client.Flush();
    const auto* own = board.Response()->leaderboard->leaderboard->myItem.get();
    return own ? std::pair(own->score, own->score2) : std::pair(0, 0);
  }
  void ClaimAll() {
    // Goes through a copy of the list, because claiming takes rewards out of the original.
    for (const auto& reward : std::vector(client.User().Records().recentRewards)) {
      client.Context().Actions().ClaimReward(client.User(), reward, {});
    }
    client.Flush();
  }
};

TEST_F(EliteMode, TakesTheHonourOfEachDayOnce) {
  // He comes back after so many days, each time by the road that he has left by.
  for (const bool isAway : {false, true}) {
    SCOPED_TRACE(isAway);
    // The same time passes either way: with a poll at its end, or with a new login in place of the
    // poll.
    const auto wait = [&](TimeSpan time) {
      if (!isAway) return Poll(time);
      client.Pass(time);
      LogIn();
    };
    Enter(185);
    EXPECT_EQ(StageOf(config::ContestType::EliteMode), "day-1");
    wait(24h);
    EXPECT_EQ(TakeAnnouncements(), "begun won begun ");
    // The days cost 10, 20 and 40 honour here: 185 - 10 = 175 after the first, 155 after the
    // second and 115 after the third. The lost day is charged like the won ones.
    EXPECT_EQ(Stock(ResourceType::Honour), 175);
    wait(24h);
    EXPECT_EQ(TakeAnnouncements(), "won begun ");
    EXPECT_EQ(StageOf(config::ContestType::EliteMode), "day-3");
    EXPECT_EQ(client.User().Contests().EliteMode().CurrentRound(), 3);
    ExpectTheSameAfterALogin();
    wait(24h);
    EXPECT_EQ(TakeAnnouncements(), "lost ");
    EXPECT_EQ(Stock(ResourceType::Honour), 115);
    // One for each of the two days won, and none for the lost one.
    EXPECT_EQ(CountRewards(config::RewardSourceType::EliteModeReward), 2u);
    ExpectTheSameAfterALogin();
    wait(12h);
    EXPECT_TRUE(client.User().Contests().EliteMode().CanStartContest());
    // Otherwise the rewards of this pass would be counted again in the next, which expects two as
    // well.
    client.account.openRewards.clear();
  }
}

TEST_F(EliteMode, DaysThatPassTogetherArePaidForOneByOne) {
  Enter(300);
  Poll(24h * 5);
  // A single poll covers five days: 10 for the first, 20 for the second and 40 for each of the
  // other three, which leaves 150. He then stands in the sixth round.
  EXPECT_EQ(Stock(ResourceType::Honour), 300 - 10 - 20 - 3 * 40);
  EXPECT_EQ(client.User().Contests().EliteMode().CurrentRound(), 6);
  ExpectTheSameAfterALogin();
}

TEST_F(EliteMode, ItsPlatinumIsOnTheBoardOfTheDay) {
  Enter(300);
  Poll(24h + 1min);
  ClaimAll();
  using enum config::LeaderboardType;
  EXPECT_EQ(ScoresOn(DailyPlatinum).first, 20);
  EXPECT_EQ(ScoresOn(DailyPlatinumYesterday).first, 0);
  // A day later the same 20 has moved from the board of today to that of yesterday.
  client.Pass(24h);
  EXPECT_EQ(ScoresOn(DailyPlatinum).first, 0);
  EXPECT_EQ(ScoresOn(DailyPlatinumYesterday).first, 20);
}

TEST_F(EliteMode, ItsBoardsTellThisContestFromAllTime) {
  using enum config::LeaderboardType;
  Enter(185);
  Poll(48h);
  // The current board shows the honour he has now, 185 - 10 - 20 = 155, and the all-time board the
  // 185 he entered with. Both show day three.
  EXPECT_EQ(ScoresOn(EliteLeaderboard), std::pair(155, 3));
  EXPECT_EQ(ScoresOn(EliteLeaderboardAllTime), std::pair(185, 3));
  Poll(24h);
  // The third day was lost, so he is no longer listed on the current board, while the all-time one
  // keeps his best.
  EXPECT_EQ(ScoresOn(EliteLeaderboardByStreak), std::pair(0, 0)) << "he has dropped out";
  EXPECT_EQ(ScoresOn(EliteLeaderboardByStreakAllTime), std::pair(185, 3));
}

TEST_F(ContestsTest, BadRequestsAreAnswered) {
  // Contests that don't exist, a stage of a contest he hasn't entered, and templates of the wrong
  // kind. All are answered with OK, and the checks below show that none has opened a room or
  // started the elite mode.
  ExpectAnswers({
      "NudgeContest nudgeContest { contestId: 'none' stageId: 'none' }",
      "ReconcileEliteStage reconcileEliteStage { contestId: 'elite' stageId: 'day-1' }",
      "PayToSkipContest payToSkipContest { contestId: 'none' }",
      "StartPersonalTournament startPersonalTournament { contestTemplateId: 'none' }",
      "StartPersonalTournament startPersonalTournament { contestTemplateId: 'elite' }",
      "StartEliteMode startEliteMode { contestTemplateId: 'tournament' }",
  });
  EXPECT_TRUE(client.society.tournamentRooms.empty());
  EXPECT_FALSE(client.account.eliteMode);
}

}  // namespace
}  // namespace vorn

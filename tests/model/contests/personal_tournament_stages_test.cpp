/*
 * Checks the order of the cup's standings, how battles and updates from outside move them, and how
 * places are grouped by prize. Battles change the player's own row through OnBattleFinished; other
 * rows change through UpdatePlayerProgress, and the standings are sorted again after both.
 */
#include "model/contests/personal_tournament_stages.h"

#include <gtest/gtest.h>

#include "foundation/logging/captured_log.h"
#include "model/contests/contest_fixture.h"
#include "model/contests/finished_pvp_battle.h"
#include "model/contests/reward_buckets.h"

namespace vorn {
namespace {

std::string CupStandings(ContestPlayer& player) {
  std::string text;
  for (const auto& entry : player.Contests().PersonalTournament().Progresses()) {
    text += (entry.player ? entry.player->profile->clide : "?") + " ";
  }
  return text;
}

TEST(PersonalTournament, RanksByPointsThenFightsLeftThenSpeed) {
  CapturedLog log;
  ContestPlayer player;
  player.Load(player.State("cup", "fight", kCupProgress));
  EXPECT_EQ(CupStandings(player), "best me fast slow ? ");

  // With the last fight used up, "me" is ranked by time: 50 seconds lie between the 20 of "fast"
  // and the 80 of "slow", which gives rank 3.
  player.now += std::chrono::seconds(50);
  player.Contests().OnBattleFinished({.advancePvpBattleStage = false});
  EXPECT_EQ(player.LookUp(), "");
  player.Contests().OnBattleFinished({.advancePvpBattleStage = true});
  player.Contests().OnBattleFinished({.advancePvpBattleStage = true});  // one too many
  EXPECT_EQ(player.LookUp(), "contest.state.change");
  EXPECT_EQ(player.lastTracked.at("pv_contest_sequence"), "2");
  EXPECT_EQ(player.lastTracked.at("pv_contest_rank"), "3");

  // "new" brings a player and gets a row; "ghost" is unknown and brings none, so it is left out.
  // The last update names another contest and must not touch "me".
  for (const char* update : {
           R"(contestId: "the-cup" participantId: "slow" ptProgress { points: 20 })",
           R"(contestId: "the-cup" participantId: "new"
              ptProgress { points: 10 player { profile { clide: "new" } } })",
           R"(contestId: "the-cup" participantId: "ghost" ptProgress { points: 99 })",
           R"(contestId: "the-last-cup" participantId: "me" ptProgress { points: 99 })",
       }) {
    player.Contests().PersonalTournament().UpdatePlayerProgress(
        FromText<model::ContestParticipantUpdateTO>(update));
  }
  EXPECT_EQ(CupStandings(player), "slow best new fast me ? ");
}

TEST(PersonalTournament, PlacesWithTheSamePrizesShareABucket) {
  CapturedLog log;
  ContestPlayer player;
  player.Load(player.State("cup", "post", kCupProgress));
  const PersonalTournamentStage& cup = player.Contests().PersonalTournament();
  const auto buckets =
      GenerateRewardBucket(cup.Progresses(), cup.StageTemplate().stageSuccessfulRewards);
  ASSERT_EQ(buckets.size(), 3u);
  // Buckets count places from 0, the config from 1: ranks 2 to 3 become 1 to 2. The last two of
  // the five rows win nothing and share a bucket without rewards.
  EXPECT_EQ(buckets[1].minRank, 1);
  EXPECT_EQ(buckets[1].maxRank, 2);
  EXPECT_EQ(buckets[1].rewards, cup.GetRewardsForPosition(2));
  EXPECT_NE(buckets[0].rewards, buckets[1].rewards);
  EXPECT_TRUE(buckets[2].rewards.empty());
  EXPECT_EQ(buckets[2].items.size(), 2u);
}

}  // namespace
}  // namespace vorn

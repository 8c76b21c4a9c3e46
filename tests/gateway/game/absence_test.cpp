// What goes on while the player is away.
#include <gtest/gtest.h>

#include "gateway/game/served_client.h"
#include "gateway/support/random_player.h"
#include "gateway/testing/player_differences.h"
#include "model/profile/player_info.h"
#include "model/rewards/user_records.h"
#include "net/commands/session/sync_commands.h"
#include "records/net/battle_ops.h"

namespace vorn {
namespace {

using config::ResourceType;
using namespace std::chrono_literals;

// One who has learnt the game.
struct Absence : testing::Test {
  // Each test of this fixture starts after the tutorial and a second login.
  explicit Absence() { FinishTutorial(client); }
  // Static, so that tests which make their own client can use it too. The switch must have reached
  // the server before the new login.
  static void FinishTutorial(ServedClient& client) {
    client.User().Info().SetSwitch("tutorialfinished", true, /*sendToServer=*/true);
    client.RunFrames(2);
    client.Flush();
    client.LogInAgain();
  }
  void ComeBackAfter(TimeSpan time) {
    client.Pass(time);
    client.LogInAgain();
  }
  const std::vector<model::BattleResultTO>& Defences() {
    return client.User().Records().recentDefences;
  }
  ServedClient client;
};

// The waits build on each other: 4 hours bring no attack, 6 more bring the first, 1 more brings
// none, and 240 bring two.
TEST_F(Absence, AnAttackIsSeenOnceCostsLittleAndBringsAShield) {
  const int32_t gold = client.User().resources.Get(ResourceType::Gold);
  const int32_t honour = client.User().resources.Get(ResourceType::Honour);
  ComeBackAfter(4h);
  EXPECT_TRUE(Defences().empty()) << "so soon";

  ComeBackAfter(6h);
  ASSERT_EQ(Defences().size(), 1u);
  const model::BattleResultTO* seen = client.User().Records().TryGetAutoReplayableDefence();
  // Asserted, not just expected, since the lines below read through the pointer.
  ASSERT_TRUE(seen);
  EXPECT_TRUE(seen->isValidated);
  EXPECT_FALSE(seen->replay->inputs.empty());
  EXPECT_TRUE(client.Ask("type: ReqRepType_Replay replay { replayId: '" + seen->battleId + "' }")
                  .replay->villageLayout);
  // At most a tenth may be lost, rounded down: of 1005 gold at least 905 must be left.
  EXPECT_GE(client.User().resources.Get(ResourceType::Gold), gold - gold / 10);
  EXPECT_EQ(client.User().resources.Get(ResourceType::Honour), honour + seen->defenderHonourChange)
      << "as he is told";
  EXPECT_GT(client.User().Records().shieldExpiryTime, client.Context().Now());
  client.Flush();
  EXPECT_TRUE(client.account.defences[0].battleResult->reconciled);
  EXPECT_EQ(client.TakeComplaints(), "");

  // Taken after the loss was booked: another login within the hour must neither book it again nor
  // change anything else.
  const model::PlayerTO before = client.User().PopulateToTO();
  ComeBackAfter(1h);
  EXPECT_EQ(PlayerDifferences(before, client.User().PopulateToTO()), "");
  EXPECT_EQ(Defences().size(), 1u) << "it stays in the log";
  EXPECT_FALSE(client.User().Records().TryGetAutoReplayableDefence());

  ComeBackAfter(240h);
  // The one from before and two new ones, however long he was away.
  EXPECT_EQ(Defences().size(), 3u) << "not more than two at once";
}

// Or he would be told again how an event ended that he saw end.
TEST_F(Absence, BeginsWhenHeWasLastHereAndNotWhenHeCame) {
  client.Pass(3h);
  // Read before the poll, so it is a lower bound for the time at which the server last heard from
  // him.
  const int64_t lastHere = client.Online().NowMs();
  PollCommand::Request(client.Online());
  client.Flush();
  ComeBackAfter(1h);
  // With the login as the start it would be 3 hours earlier than this.
  EXPECT_GE(client.User().lastLoginTime, lastHere);
}

TEST_F(Absence, NoMateAttacksHim) {
  auto& members = client.society.alliances.front().members;
  // He must be in the alliance himself, or the others would not be his mates.
  members.emplace_back().clide = client.User().clide;
  for (const gateway::Opponent& opponent : client.service.Own().opponents) {
    const std::string& clide = opponent.player->profile->clide;
    // All opponents but one become mates, so one is left who may attack.
    if (clide != "opponent-morrow") members.emplace_back().clide = clide;
  }
  ComeBackAfter(30h);
  for (const auto& defence : Defences()) EXPECT_EQ(defence.attackerClide, "opponent-morrow");
  // Also keeps the loop above from passing on an empty list. The one who is left may come twice.
  EXPECT_EQ(Defences().size(), 2u);
}

// There is no new login here: the first poll after 10 hours has to bring the attack, and after the
// second the server must have it reconciled.
TEST_F(Absence, APauseCountsAsOneToo) {
  client.Pass(10h);
  PollCommand::Request(client.Online());
  client.Flush();
  ASSERT_EQ(Defences().size(), 1u);
  PollCommand::Request(client.Online());
  client.Flush();
  EXPECT_TRUE(client.account.defences[0].battleResult->reconciled);
  EXPECT_EQ(client.TakeComplaints(), "");
}

// Not of the fixture, which would finish the tutorial. With it finished, 10 hours are enough for
// an attack.
TEST(Absences, WhoeverStillLearnsTheGameIsLeftAlone) {
  ServedClient client;
  client.Pass(100h);
  client.LogInAgain();
  EXPECT_TRUE(client.User().Records().recentDefences.empty());
}

TEST(Absences, AttacksOnAnyBaseComeOutTheSameInTheirReplay) {
  int won = 0;
  for (const uint32_t seed : RandomPlaySeeds(8)) {
    SCOPED_TRACE(seed);
    ServedClient client({}, seed);
    {
      RandomPlayer player(client.Online(), seed);
      // At least 150 deeds, and then on until he is no longer busy, so that nothing is left half
      // done. While he is busy each round is flushed, otherwise every fifth.
      for (int deed = 0; deed < 150 || player.IsBusy(); ++deed) {
        player.Act();
        client.RunFrames();
        if (player.IsBusy() || deed % 5 == 0) client.Flush();
      }
    }
    Absence::FinishTutorial(client);
    client.Flush();  // or he would still be telling of it when he is back
    // Discards what the random play gave rise to, so that the check below sees only complaints
    // about the absence.
    client.TakeComplaints();
    client.Pass(30h);
    client.LogInAgain();
    client.Flush();
    EXPECT_EQ(client.TakeComplaints(), "");
    EXPECT_EQ(client.account.defences.size(), 2u);
    for (const auto& defence : client.account.defences) won += !defence.battleResult->attackerWon;
  }
  // Only noted in the test's report, not checked: how many bases hold depends on what the random
  // players built.
  RecordProperty("defences won", won);
}

}  // namespace
}  // namespace vorn

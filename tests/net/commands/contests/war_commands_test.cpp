/*
 * Checks what an alliance war asks of the server and what becomes of the reply: attacking a node,
 * scouting a rival and loading the history of past wars. WarClient gives the user 5 stones, an
 * alliance and a running war, and flushes before a test looks at Last(). An attack or a scouting
 * runs in a fixed order: Execute queues the question, Answer feeds a scripted reply, and then
 * MakeWorldSetup turns the result into a world or into null.
 */
#include "net/commands/contests/war_commands.h"

#include <gtest/gtest.h>

#include "model/contests/contest_fixture.h"
#include "model/contests/war_stages.h"
#include "net/commands/battle/battle_client.h"
#include "sim/battle/setups/visits/visit_world_setup.h"

namespace vorn {
namespace {

using config::ResourceType;

struct WarClient : BattleClient {
  explicit WarClient(bool battleStones = true) : BattleClient(WithWar(battleStones)) {
    User().clide = "me";
    User().resources.Set(ResourceType::Stones, 5);
    User().JoinAlliance(Context().Alliances().GetOrCreate("amber", "Amber"), nullptr);
    User().Contests().PopulateFromTOs(
        {ContestState("war", "fight", Context().Now(), kWarProgress)});
    Flush();
  }
  WarContestStage& War() { return User().Contests().War(); }

  std::unique_ptr<PVPWorldSetup> AttackGate(const std::string& status = "OK") {
    AttackWarNodeCommand command(Online(), "gate");
    const VornServiceResult result = command.Execute();
    EXPECT_EQ(Last().attackContestNode->contestNodeId, "gate");
    Answer("attackContestNode { playerToAttack {" + kTillOwner +
           "} status: AttackContestNodeStatus_" + status + "}");
    return command.MakeWorldSetup(result);
  }

  // Static because it runs for the initialiser of the base class, before any member of WarClient
  // exists. The flag is captured by value, since the lambda outlives this call.
  static TestClientOptions WithWar(bool battleStones) {
    return {.moreConfig = std::string(kContestsConfig) + R"(
                leagueLevels { id: "first" level: 0 battleCost { type: ResourceType_Stones amount: 2 } })",
            .editConfig = [battleStones](config::GameConfig& game) {
              game.featureFlags.Ensure().battleStones = battleStones;
            }};
  }
};

TEST(AttackWarNodeCommand, AWinCostsAStrikeAndTheLeaguesPriceAndOpensTheNextNode) {
  for (const bool battleStones : {true, false}) {
    WarClient client(battleStones);
    client.Enter(client.AttackGate());
    // The first league asks 2 stones for a battle, so 5 become 3 with the flag on. With it off the
    // stock stays at 5.
    EXPECT_EQ(client.Stock(ResourceType::Stones), battleStones ? 3 : 5);
    client.Deploy();
    client.FightToTheEnd();
    EXPECT_EQ(client.Last().reqSaveBattle->battleResult->contestNodeId, "gate");
    EXPECT_EQ(client.War().FindPlayerProgress()->points, 3 * 5);
    EXPECT_TRUE(client.War().CanPlayerAttackNode("keep"));
  }
}

// The strike is counted by Execute, before a reply is known. A refusal that the server has
// answered keeps it counted, whereas an error status for the whole response takes it back, here
// from 2 to 1.
TEST(AttackWarNodeCommand, ARefusalCostsTheStrikeAlone) {
  WarClient client;
  EXPECT_FALSE(client.AttackGate("NotEnoughMorale"));
  EXPECT_EQ(client.Stock(ResourceType::Stones), 5);
  EXPECT_EQ(client.War().FindPlayerProgress()->strikes, 1);

  AttackWarNodeCommand command(client.Online(), "gate");
  const VornServiceResult result = command.Execute();
  EXPECT_EQ(client.War().FindPlayerProgress()->strikes, 2);
  client.Answer("status: RespStatus_SERVER_ERROR");
  EXPECT_FALSE(command.MakeWorldSetup(result));
  EXPECT_EQ(client.War().FindPlayerProgress()->strikes, 1) << "the question itself has failed";
}

TEST(ScoutWarRivalCommand, ShowsTheBaseAsItStoodAndKnowsItForTheNextTarget) {
  WarClient client;
  // This is a copy, so the timestamp set below does not change the node inside the war.
  model::WarNodeTO node = *client.War().GetPlayerNodeToAttack(true);
  node.snapshotTimestamp = 77;
  const auto scout = [&](const std::string& player) {
    ScoutWarRivalCommand command(client.Online(), node);
    const VornServiceResult result = command.Execute();
    EXPECT_EQ(client.Last().scoutWarRival->clide, "foe");
    client.Answer("scoutWarRival {" + player + "}");
    return command.MakeWorldSetup(result);
  };
  EXPECT_FALSE(scout(""));
  // The two replies differ in the profile name alone, and that decides whether the visit counts as
  // a war visit.
  EXPECT_FALSE(scout("player { profile { name: 'Ada' } villageLayout {} }")->IsWarVisit());
  const auto visit = scout("player { profile { name: 'Foe' } villageLayout {} }");
  EXPECT_TRUE(visit->IsWarVisit());
  EXPECT_EQ(visit->GetRules().snapshotTimestamp, 77);
  EXPECT_FALSE(visit->canHaveUpgradingState);
}

TEST(GetRecentAllianceWarsCommand, FillsTheHistoryOfAnAllianceThatIsStillThere) {
  TestClient client;
  constexpr std::string_view kReply = "getRecentAllianceWars { pastAllianceWarContests {} }";
  auto alliance = Alliance::MakeSnapshot(client.Context(), FromText<model::AllianceTO>("id: 'a'"));
  GetRecentAllianceWarsCommand::Request(client.Online(), *alliance);
  client.Answer(kReply);
  EXPECT_EQ(alliance->warHistory.recentWarContests.size(), 1u);

  const VornServiceResult late = GetRecentAllianceWarsCommand::Request(client.Online(), *alliance);
  // The alliance is destroyed while its request is still open. The reply must then be handled
  // without writing to it, and the result must still receive its response.
  alliance.reset();
  client.Answer(kReply);
  EXPECT_TRUE(late.Response());
}

}  // namespace
}  // namespace vorn

/*
 * Checks what the client reports during and after battles so that the server can restore or settle
 * them. A running battle sends its start and then each deployment, and from these records a
 * restarted client can rebuild the battle and fight on. The other tests cover a raid's remaining
 * health, the stored squads, and the reconciling of defences and elite stages, where the player's
 * stock changes and the request names what was settled.
 */
#include "net/commands/battle/audit_commands.h"

#include <gtest/gtest.h>

#include "model/context/player_actions.h"
#include "model/rewards/user_records.h"
#include "net/commands/battle/battle_client.h"
#include "sim/battle/restored_battle.h"
#include "sim/host/battle_host.h"

namespace vorn {
namespace {

using config::ResourceType;
using Types = std::vector<ReqRepType>;

TEST(RecordOngoingBattle, AnInterruptedBattleGoesOnFromItToTheSameEnd) {
  BattleClient client;
  client.Attack();
  // Clears the search and payment from the queue, so that what follows is the record of the battle
  // alone.
  client.Flush();
  client.Tick(120);
  client.Deploy("lum-vanguard-1");
  client.Tick(40);
  client.Deploy("lum-beacon-1");

  // What a server keeps.
  auto attack = FromText<commands::PlayerToAttackTO>(kTillOwner + "battleZoneId: 'tills'");
  const std::vector<VornServiceReq> audit = client.Queued();
  // The start and one input for each of the two deployments.
  ASSERT_EQ(audit.size(), 3u);
  EXPECT_EQ(audit[0].recordOngoingBattleStart->battleId, "b7");
  // The start carries a replay that the inputs are added to, in the order they were sent.
  attack.progress = audit[0].recordOngoingBattleStart->battleReplay;
  for (const size_t i : {1, 2}) {
    attack.progress->inputs.push_back(audit[i].recordOngoingBattleInput->inputs.at(0));
  }
  // Both battles go through the same steps from here. The flush leaves room for exactly one more
  // input and the saved result.
  const auto goOnToTheEnd = [&] {
    client.Flush();
    client.Deploy("lum-mender-1");
    client.FightToTheEnd();
    EXPECT_EQ(client.QueuedTypes(),
              (Types{ReqRepType::RecordOngoingBattleInput, ReqRepType::SaveBattle}));
    return *client.Last().reqSaveBattle;
  };
  const auto uninterrupted = goOnToTheEnd();

  // The world is dropped before the client restarts, so the restored battle can draw on nothing
  // but the record and the loaded player.
  client.world.reset();
  client.Restart();
  ASSERT_EQ(client.LogIn(), Login::Outcome::Loaded);
  // Asked for ahead of the flush, so that a request it might cause is not counted as coming from
  // the restore.
  client.User().Squads().GetActiveShuttle();
  client.Flush();
  client.world = RestorePreviousFindPlayerToAttack(client.Online().Host(), attack);
  EXPECT_EQ(client.QueuedTypes(), Types{}) << "nothing is paid or told again";
  const auto restored = goOnToTheEnd();
  EXPECT_TRUE(restored.battleResult->attackerWon);
  EXPECT_EQ(restored.rewards.size(), 1u);
  // Equal replays mean that the break left no trace: the same inputs at the same times in both
  // battles.
  EXPECT_EQ(veskel::ToJson(*restored.battleResult->replay),
            veskel::ToJson(*uninterrupted.battleResult->replay));
}

TEST(RecordOngoingBattle, ARaidAlsoTellsWhatIsLeftOfItsBase) {
  TestClient client;
  // The record gives building 1 a health of 30, and building 2 has an outpost troop; both must
  // arrive in the request under their own lists.
  client.Online().Host().Battle().RecordOngoingBattleInput(
      {.battleId = "r1",
       .battleType = config::BattleType::BTAllianceRaid,
       .buildingHealth = {{{1, 30, 600}}},
       .outpostPops = {{{2, 5}}}});
  const auto& sent = *client.Last().recordOngoingBattleInput;
  EXPECT_EQ(sent.battleType, config::BattleType::BTAllianceRaid);
  EXPECT_EQ(sent.buildingHealthTOs.at(0).health, 30);
  EXPECT_EQ(sent.outpostTroopHealthTOs.at(0).buildingId, 2);
}

TEST(UpdatePreviousBattleSetupCommand, SendsTheSquadsWhenTheyAreStored) {
  BattleClient client;
  const config::TroopTemplate* const chosen[] = {client.Data().GetTroopById("lum-mender-1")};
  // Saving puts the chosen troop in the first squad; the update after it sends the squads along
  // with the boost.
  client.User().Squads().SaveSquadToIndex(0, chosen);
  client.User().Squads().UpdateBattleSetups("sunfall");
  const model::BattleSetupTO& sent = client.Last().updatePreviousBattleSetup->squadSelections.at(0);
  EXPECT_EQ(sent.troops.at(0).troopConfigId, "lum-mender-1");
  EXPECT_EQ(sent.selectedBattleBoostId, "sunfall");
}

TEST(ReconcileAttacksCommand, NamesAndSettlesEachDefenceOnce) {
  BattleClient client;
  // "d1" comes twice, as when the server reports a defence again, and the second time must neither
  // cost gold nor send a request.
  for (const std::string id : {"d1", "d2", "d1"}) {
    client.User().Records().AddDefenceBattle(FromText<model::BattleResultTO>(
        "battleId: '" + id +
        "' raided { resources { type: ResourceType_Gold storageAmount: 30 } }"));
  }
  // Two raids of 30 leave 40 of the 100 gold.
  EXPECT_EQ(client.Stock(ResourceType::Gold), 100 - 2 * 30);
  ASSERT_EQ(client.Queued().size(), 2u);
  // Each defence has its own request, so the last one names "d2" and not both.
  EXPECT_EQ(client.Last().reconcileAttacks->battleIds, std::vector<std::string>{"d2"});
}

TEST(ReconcileEliteStageCommand, AdjustsTheHonourAndNamesTheStage) {
  BattleClient client;
  client.Context().Actions().ReconcileEliteStage(
      client.User(), FromText<config::ContestTemplate>("id: 'elite'"),
      FromText<config::ContestStage>("id: 'day-1' postHonourAdjust: -5"));
  // The adjustment of -5 is added to the 20 he had, leaving 15.
  EXPECT_EQ(client.Stock(ResourceType::Honour), 15);
  EXPECT_EQ(client.Last().reconcileEliteStage->contestId, "elite");
  EXPECT_EQ(client.Last().reconcileEliteStage->stageId, "day-1");
}

}  // namespace
}  // namespace vorn

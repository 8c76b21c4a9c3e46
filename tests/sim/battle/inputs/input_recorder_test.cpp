/*
 * Checks what a battle leaves behind: the result with its replay, and the reports sent to the
 * server while it runs. The recorder collects inputs as ticks process them and fills a result from
 * the present state of the world on request, so a result can be taken before the end and taken
 * again after a change. The audit cases use a host that writes down what it is told. Tick numbers
 * start at 0, and Deploy runs one tick itself, which the expected numbers take into account.
 */
#include "sim/battle/inputs/input_recorder.h"

#include <gtest/gtest.h>

#include "sim/battle/inputs/input_processor.h"
#include "sim/battle/live_battle.h"
#include "sim/battle/setups/attacks/pvp_world_setup.h"
#include "sim/world/buildings/stores/entity_resource_storage.h"

namespace vorn {
namespace {

using Type = model::PlayerInputTO::Type;
using config::ResourceType;

// Fills a fresh result each time, so two calls can be compared. The world must have an
// InputRecorder, as the pointer is not checked.
model::BattleResultTO ResultOf(const TileWorld& world) {
  model::BattleResultTO result;
  world.FindComponent<InputRecorder>()->PopulateToTO(result);
  return result;
}

TEST(InputRecorder, KeepsEachInputWithTheTickInWhichItTookEffect) {
  LiveBattle battle;
  battle.setup.combiner = battle.data->GetCombinerLevelTemplateById("lum-zenith-2-1");
  // Ends the battle from within the tick that casts the boost. The boost must still be recorded in
  // that tick, and the end in the one after it.
  const auto retreatAfterBoost =
      battle.Attacker().boostCasted.Subscribe([&](auto&) { battle.Director().Retreat(); });
  battle.Tick(40);
  // Keeps a reference to the queued input, because the camera's tick count is filled in later,
  // after the input has been processed.
  auto& camera = battle.Player().TrackCamera(FromText<model::PlayerInputTO>("type: Type_Camera"));
  battle.Deploy(battle.kVanguard);
  battle.Tick(9);
  camera.camera.Ensure().tickCount = 9;
  battle.Player().AddBoostDeploy(5, 7, *battle.data->GetBoostById("sunfall"));
  battle.Tick(2);

  const model::BattleResultTO result = ResultOf(battle.World());
  const model::BattleReplayTO& replay = *result.replay;
  std::vector<std::pair<Type, uint32_t>> inputs;
  for (const auto& input : replay.inputs) inputs.emplace_back(input.type, input.tickNumber);
  // 40 ticks ran first, numbered 0 to 39, so camera and troop fall in tick 40, which Deploy runs.
  // Nine more lead up to 50 for the boost, and the retreat it sets off ends the battle in 51.
  ASSERT_EQ(inputs, (decltype(inputs){{Type::Camera, 40},
                                      {Type::DeployTroop, 40},
                                      {Type::DeployBoost, 50},
                                      {Type::Ended, 51}}));
  EXPECT_EQ(replay.inputs[0].camera->tickCount, 9u) << "filled in after it was handed over";
  // Both troops of the squad are listed, though just one was deployed.
  EXPECT_EQ(replay.troops.size(), 2u);
  EXPECT_EQ(replay.boostsUsed, Lines{"sunfall"});
  EXPECT_EQ(replay.combinerUsed, "lum-zenith-2-1") << "though it never came";
  EXPECT_EQ(replay.engineVersion, 40);
  // 5100 milliseconds are 51 ticks of 100, the number of the tick with the Ended input.
  EXPECT_EQ(result.timestamp, 1'700'000'000'000u - 5100);
}

TEST(InputRecorder, TheResultTellsWhatStandsAndWhatWasTaken) {
  LiveBattle battle;
  for (const float x : {10.f, 20.f, 30.f}) battle.Place("shed", x, 20);
  battle.setup.players[WorldSetup::DEFENDER_IDX].name = "Ada";
  battle.setup.rewards.winningResources.Set(ResourceType::Honour, 20);
  battle.setup.rewards.losingResources.Set(ResourceType::Honour, -5);
  // Building 1 is a mine with 70 gold and building 2 a storage with 100. The ids match the order
  // in which the sheds were placed.
  battle.setup.raidable = FromText<model::RaidableTO>(R"(
      buildings { buildingId: 1 type: RaidableBuildingType_Mine
                  resource { type: ResourceType_Gold amount: 70 } }
      buildings { buildingId: 2 type: RaidableBuildingType_Storage
                  resource { type: ResourceType_Gold amount: 100 } })");
  battle.Building(1).Status().SetHealth(0);
  // 60 of the 100 are left, so 40 count as taken. The destroyed mine gives up its whole 70.
  battle.Building(2).FindComponent<EntityResourceStorage>()->resources.Set(ResourceType::Gold, 60);
  battle.Tick();
  // Half of the shed's 1,000,000 health, which the replay stores as the fraction 0.5.
  battle.Building(3).Status().SetHealth(500'000);

  const model::BattleResultTO lost = ResultOf(battle.World());
  // One of three equal sheds has fallen, in whole percent.
  EXPECT_EQ(lost.destruction, 33);
  EXPECT_EQ(lost.defenderName, "Ada");
  EXPECT_EQ(lost.attackerFaction, "lumarch");
  // Each outcome moves honour on one side only: a lost attack gives the defender the losing
  // amount, a won one gives the attacker the winning amount.
  EXPECT_EQ(std::pair(lost.attackerHonourChange, lost.defenderHonourChange), std::pair(0, -5));
  ASSERT_EQ(lost.raided->resources.size(), 1u);
  EXPECT_EQ(lost.raided->resources[0].mineAmount, 70);
  EXPECT_EQ(lost.raided->resources[0].storageAmount, 40);
  ASSERT_EQ(lost.replay->survivingBuildings.size(), 2u);
  EXPECT_EQ(lost.replay->survivingBuildings[0].buildingId, "3");
  EXPECT_EQ(lost.replay->survivingBuildings[0].healthPercentage, 0.5f);

  battle.Director().attackerWon = true;
  const model::BattleResultTO won = ResultOf(battle.World());
  EXPECT_EQ(std::pair(won.attackerHonourChange, won.defenderHonourChange), std::pair(20, 0));
}

TEST(InputRecorder, ARaidBaseBelongsToNobodyEvenWithoutAUser) {
  LiveBattle<PVPWorldSetup> battle;
  battle.setup.battleType = config::BattleType::BTAllianceRaid;
  // Replaces the whole player, so the clide is the one thing set. It must not reach the result of
  // a raid.
  battle.setup.players[WorldSetup::DEFENDER_IDX] = {.clide = "base"};
  const model::BattleResultTO result = ResultOf(battle.World());
  EXPECT_EQ(result.defenderClide, "");
  EXPECT_EQ(result.defenderFaction, "");
}

// Turns each report into one line, so a case can compare everything the server heard and in what
// order. A report without inputs would throw at inputs.at(0), so it cannot pass unnoticed.
struct Server : BattleHost {
  void RecordOngoingBattleStart(const std::string& battleId, config::BattleType,
                                const model::BattleReplayTO& squad) override {
    heard.push_back(fmt::format("{} starts with {} troops", battleId, squad.troops.size()));
  }
  void RecordOngoingBattleInput(const OngoingBattleInput& report) override {
    heard.push_back(fmt::format("{} at {}{}", report.inputs.size(), report.inputs.at(0).tickNumber,
                                report.buildingHealth ? " with healths" : ""));
  }
  Lines heard;
};

struct RaidSetup : PVPWorldSetup {
  using PVPWorldSetup::PVPWorldSetup;
  bool IsRaid() const override { return true; }
};

// Plays the same short battle for a setup and returns what the server heard. A resumed battle gets
// its earlier progress before the first tick.
template <class Setup>
Lines Audit(const std::string& battleId, bool resumed) {
  LiveBattle<Setup> battle;
  const Server& server = battle.template Use<Server>();
  battle.setup.battleId = battleId;
  if (resumed)
    battle.setup.previousProgress.Ensure().troops = battle.setup.shuttle->BattleTroopTOs();
  const auto moveCamera = [&] {
    battle.Player().TrackCamera(FromText<model::PlayerInputTO>("type: Type_Camera"));
  };

  // The flag covers the two deployments and the tick that Deploy runs. Inputs restored in this way
  // are already known to the server and must not be reported again.
  battle.Director().isRestoring = resumed;
  battle.Player().AddTroopDeploy(43, 14, battle.Troop(battle.kBeacon), 1);
  battle.Deploy(battle.kVanguard);
  battle.Director().isRestoring = false;
  // This tick holds nothing but a camera input, and no report follows from it.
  moveCamera();
  battle.Tick();
  moveCamera();
  battle.Player().AddBoostDeploy(5, 7, *battle.data->GetBoostById("sunfall"));
  battle.Tick();
  battle.Director().Retreat();
  battle.Tick();
  return server.heard;
}

TEST(AuditInputRecorder, TellsTheServerWhatItDoesNotKnowYet) {
  // The two troops go out for tick 0. In tick 2 the boost counts alone, without the camera beside
  // it, and the retreat is not reported.
  EXPECT_EQ(Audit<PVPWorldSetup>("b1", false),
            (Lines{"b1 starts with 2 troops", "2 at 0", "1 at 2"}));
  // The resumed raid reports neither a start nor the restored troops, and adds the healths of the
  // buildings.
  EXPECT_EQ(Audit<RaidSetup>("b1", true), Lines{"1 at 2 with healths"});
  // Without a battle id nothing is sent.
  EXPECT_EQ(Audit<PVPWorldSetup>("", false), Lines{});
}

}  // namespace
}  // namespace vorn

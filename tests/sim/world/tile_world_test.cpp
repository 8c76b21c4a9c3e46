/*
 * Checks the world as a whole: what it takes from its setup, how it keeps time, pauses and rounds,
 * and how it reads and writes a layout. The first call of World() builds it, so tests change the
 * setup, features and rules before that call. Later steps go through the world's own methods or
 * through ticks.
 */
#include "sim/world/tile_world.h"

#include <gtest/gtest.h>

#include <cfenv>

#include "foundation/logging/captured_log.h"
#include "records/support/text_records.h"
#include "sim/battle/setups/world_session.h"
#include "sim/support/test_world.h"
#include "sim/world/entity/entity_status.h"
#include "sim/world/factories/entity_factory.h"
#include "sim/world/world_determinism.h"
#include "sim/world/world_entities.h"

namespace vorn {
namespace {

config::LayoutEntity Standing(uint32_t id, std::string building, float x, float y) {
  return {.type = config::LayoutEntityType::Building,
          .entityId = std::move(building),
          .x = x,
          .y = y,
          .owner = 0,
          .id = id,
          .building = config::BuildingState()};
}

TEST(TileWorld, ItsLogOpensWithWhatItWasBuiltFrom) {
  TestWorld field(R"(resourceTemplates { id: "DarkOre2" type: ResourceType_CombinerSpark4 })");
  field.context.device.appVersion = "1.2";
  field.features.GamePlay_PowerOverwhelming = true;
  field.features.GamePlay_PowerUnderwhelming = true;
  field.rules.canHaveUpgradingState = false;
  field.Setup().raidable = FromText<model::RaidableTO>(R"(
      buildings { buildingId: -1000 type: RaidableBuildingType_Mine
                  resource { type: ResourceType_CombinerSpark4 amount: 7 } })");
  const std::string& log = field.World().WorldSession().GetDebugLog();
  const std::string version = std::to_string(field.data->WorldConfig().battleConfigVersion);
  // The opening is compared as one piece, so a line added or moved breaks it. Although both power
  // flags are set, only one cheat line comes before the version. The forbidden upgrading state
  // shows as "noupgrades", and the config version is read from the loaded data, so it may change
  // without touching the test.
  EXPECT_TRUE(
      log.starts_with("CHEAT:POWER @0 s1 i0\n"
                      "V1.2 E40 C" +
                      version +
                      " @0 s1 i0\n"
                      "Ld41d8cd98f00b204e9800998ecf8427e @0 s1 i0\n"
                      "TE2 U1 W-1001 @0 s1 i1\n"
                      "noupgrades @0 s1 i1\n"))
      << log;
  EXPECT_TRUE(log.ends_with("RDO2 M7 S0 @0 s1 i1\n")) << log;
}

TEST(TileWorld, RefusesPlayersWithAGap) {
  TestWorld field;
  // Players must be numbered without holes; here 1 is missing between 0 and 2.
  field.Setup().players[1].index = 2;
  EXPECT_THROW(field.World(), std::invalid_argument);
}

// The time passes through a float, and near 1.5 trillion neighbouring floats are 131,072 apart.
// The start itself is therefore read back 26,624 ms late. The ticks are lost in the rounding until
// the 657th, which moves the time by a whole step, from 026,624 to 157,696.
TEST(TileWorld, ARecordedTimeMovesInTheStepsOfAFloat) {
  TestWorld field;
  field.Setup().startingServerTimeStamp = 1'500'000'000'000;
  field.Tick(656);
  EXPECT_EQ(DateTimeToUnixMs(field.World().ServerTimeAtTick()), 1'500'000'026'624);
  field.Tick();
  EXPECT_EQ(DateTimeToUnixMs(field.World().ServerTimeAtTick()), 1'500'000'157'696);
}

// Each change of either flag is announced with the combined state. Lifting the first pause
// therefore still tells true, as the dialog holds the world, and only lifting the second tells
// false. Setting a flag to the value it has tells nothing. Of the two ticks only the last one
// counts.
TEST(TileWorld, StandsStillWhileEitherPauseHolds) {
  TestWorld field;
  TileWorld& world = field.World();
  std::vector<bool> told;
  const Subscription listening =
      world.pauseChanged.Subscribe([&](bool paused) { told.push_back(paused); });
  world.SetPaused(true);
  world.SetPausedForDialog(true);
  world.SetPaused(false);
  field.Tick();
  world.SetPausedForDialog(false);
  world.SetPausedForDialog(false);
  field.Tick();
  EXPECT_EQ(world.TickNumber(), 1u);
  EXPECT_EQ(told, (std::vector{true, true, true, false}));
}

TEST(TileWorld, RoundsTheStandardWayWhateverTheThreadDoes) {
  struct Probe : TileWorldComponent {
    void Tick(float) override { rounding = std::fegetround(); }
    // If the component never ticks, this value stays and the last check fails.
    int rounding = -1;
  };
  TestWorld field;
  const Probe& probe = field.World().Add<Probe>();
  std::fesetround(FE_UPWARD);
  field.Tick();
  EXPECT_EQ(std::fegetround(), FE_UPWARD);
  // The thread's own mode has to survive the tick, so it is still upward here and must be put back
  // for whatever runs next on this thread.
  std::fesetround(FE_TONEAREST);
  EXPECT_EQ(probe.rounding, FE_TONEAREST);
}

TEST(TileWorld, AnAttackersTechniqueSlowsEverybodyElse) {
  const CapturedLog warnings;
  TestWorld field;
  field.features.Technique_TickRateEnabled = true;
  field.features.Technique_TickRate = 0.25f;
  TileEntity& first = field.AddTroop("lum-vanguard-1", {5, 5});
  TileEntity& second = field.AddTroop("lum-vanguard-1", {9, 9});
  TileWorld& world = field.World();

  // The second technique ends while the first goes on, so its troop is slowed to 0.25 and no other
  // technique may start. Only the end of the first brings the rate back to 1.
  world.EntityStartedTechnique(first);
  world.EntityStartedTechnique(second);
  world.EntityEndedTechnique(second);
  EXPECT_FALSE(world.MayDeployTechnique());
  EXPECT_EQ(first.tickRate, 1);
  EXPECT_EQ(second.tickRate, 0.25f);
  world.EntityEndedTechnique(first);
  EXPECT_EQ(second.tickRate, 1);
}

TEST(TileWorld, DrawsOfAPreviewAreTakenBack) {
  TestWorld disturbed, quiet;
  WorldDeterminism& determinism = disturbed.World().Determinism();
  determinism.PauseAndSaveDeterminism();
  disturbed.World().Random("Test::Preview").GetNext();
  // Pausing again after the draw must not save the state that the draw left. One resume goes back
  // to before the first pause, so the next number equals that of a world without any preview.
  determinism.PauseAndSaveDeterminism();
  determinism.ResumeDeterminism();
  EXPECT_EQ(disturbed.World().RandomDrawCount(), 1u);
  EXPECT_EQ(disturbed.World().Random("Test::Next").GetNext(),
            quiet.World().Random("Test::Next").GetNext());
}

TEST(TileWorld, WhatAnAttackLeftOfTheBaseRepairsItself) {
  TestWorld field;
  field.Setup().layout.entities = {Standing(1, "vault-1", 10, 10), Standing(2, "vault-1", 14, 10),
                                   Standing(3, "wall-1", 20, 20), Standing(4, "wall-1", 23, 20)};
  // Buildings that the replay lists as survivors get the share of health given there. Vault 2 is
  // not listed and so counts as destroyed, but it starts from a health of 0.1 instead of 0 and
  // repairs itself to full over the following ticks.
  field.World().NotifyBuildingsOfLastAttack(FromText<model::BattleReplayTO>(R"(
      survivingBuildings { buildingId: "1" healthPercentage: 0.5 }
      survivingBuildings { buildingId: "3" healthPercentage: 1 }
      survivingBuildings { buildingId: "4" healthPercentage: 1 })"));
  const auto status = [&](uint32_t id) -> EntityStatus& {
    return field.World().Entities().GetEntityById(id)->Status();
  };
  EXPECT_EQ(status(1).HealthRatio(), 0.5f);
  EXPECT_EQ(status(2).Health(), 0.1f);
  EXPECT_EQ(status(3).HealthRatio(), 1);
  EXPECT_EQ(status(4).HealthRatio(), 1);
  EXPECT_TRUE(field.TickUntil([&] { return status(2).HealthRatio() == 1; }));
}

TEST(Layout, EveryEntityGetsAnIdOfItsOwn) {
  const CapturedLog errors;
  TestWorld field;
  config::LayoutEntity stray = Standing(4, "vault-1", 30, 10);
  stray.owner = 5;
  field.Setup().layout.entities = {Standing(12, "vault-1", 10, 10),
                                   Standing(12, "vault-1", 14, 10),
                                   Standing(1, "vault-1", 18, 10),
                                   Standing(40, "unknown", 22, 10),
                                   Standing(41, "hangar-1", 26, 10),
                                   Standing(4294967295, "vault-1", 10, 20),
                                   stray};
  std::vector<uint32_t> ids;
  for (const auto& entity : field.World().Factory().PopulateLayoutTO().entities) {
    ids.push_back(entity.id);
  }
  // Ids that the layout claims are set aside before replacements are given out. The second 12
  // therefore becomes 2, because 1 is claimed further down, and the largest possible id is
  // replaced by 3. The unknown building, the hangar and the entity of a player who does not exist
  // are left out of the written layout.
  EXPECT_EQ(ids, (std::vector<uint32_t>{12, 2, 1, 3}));
  // New ids start above the highest one kept in mind. Number 41 counts although its entity was
  // left out, while 4294967295 does not; counting on from there would overflow.
  EXPECT_EQ(field.World().Factory().GenerateId(), 42);
  EXPECT_EQ(errors.Lines().front(),
            "Error tileworld: Conflicting entity index 12 reassigned to -> 2 for a vault-1");
}

TEST(Layout, BuildingsThatStandWhereNoneMayAreMoved) {
  const CapturedLog warnings;
  TestWorld field;
  field.Setup().setBuildingPositions["smelter"] = {30.5f, 20.5f};
  field.Setup().layout.entities = {Standing(1, "vault-1", -20, 10),
                                   Standing(2, "smelter-1", 10, 30),
                                   Standing(3, "boulder-1", -6, 10)};
  const auto written = field.World().Factory().PopulateLayoutTO().entities;
  // The vault stood beyond the margin and is brought onto the ground.
  EXPECT_EQ((Vector2{written[0].x, written[0].y}), (Vector2{11, 11}));
  // The position from the setup wins over the one in the layout. It names the middle of the
  // building, while the layout holds the corner 1.5 tiles lower on each axis: 30.5 becomes 29 and
  // 20.5 becomes 19.
  EXPECT_EQ((Vector2{written[1].x, written[1].y}), (Vector2{29, 19}));
  // The boulder lies in the margin as well, but it may stay there and keeps its place.
  EXPECT_EQ((Vector2{written[2].x, written[2].y}), (Vector2{-6, 10}));
}

}  // namespace
}  // namespace vorn

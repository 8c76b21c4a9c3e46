/*
 * Checks how gold is spread over a base and how much experience its destruction brings. Each test
 * lays out a small base with LiveBattle, lets the distribution or the count run, and compares
 * exact figures. Storages in a running world are filled through DistributeResource(), whereas raid
 * loot is worked out from the layout alone, without a world.
 */
#include "sim/battle/resource_distribution.h"

#include <gtest/gtest.h>

#include "sim/battle/live_battle.h"
#include "sim/world/buildings/stores/entity_resource_storage.h"

namespace vorn {
namespace {

constexpr auto kGold = config::ResourceType::Gold;
constexpr char kVaults[] = R"(
    buildings { id: "vault" buildingUpgradePath_id: "shed" width: 2 height: 2 base_entity { hp: 9 }
                resourceStorageType: ResourceType_Gold resourceStorageAmount: 100 }
    buildings { id: "pit" buildingUpgradePath_id: "shed" width: 2 height: 2 base_entity { hp: 9 }
                productionResource: ResourceType_Gold productionResourceCap: 10 })";

TEST(ResourceDistribution, FillsStoragesEvenlyFromTheLast) {
  LiveBattle battle(kVaults);
  for (const float x : {10.f, 14.f, 18.f}) battle.Place("vault", x, 20);
  battle.Place("pit", 22, 20);
  // Shares differ by one at most, and the surplus goes to the later buildings: 250 is 83 + 83 +
  // 84. All cases use the same world, so each call has to replace what the storages held;
  // otherwise 2 after 250 couldn't give 0, 1, 1. Of 500 only 300 fit, hence the one warning about
  // 200.
  const std::pair<int32_t, std::vector<int32_t>> cases[] = {
      {250, {83, 83, 84}}, {2, {0, 1, 1}}, {500, {100, 100, 100}}, {0, {0, 0, 0}}};
  for (const auto& [amount, expected] : cases) {
    DistributeResource(battle.World(), kGold, amount);
    std::vector<int32_t> held;
    for (const uint32_t id : {1u, 2u, 3u}) {
      held.push_back(
          battle.Building(id).FindComponent<EntityResourceStorage>()->resources.Get(kGold));
    }
    EXPECT_EQ(held, expected);
  }
  EXPECT_EQ(battle.log.Lines(),
            Lines{"Warn tileworld: 18 Failed to distribute resource, 200 left over."});
}

TEST(ResourceDistribution, LootMayOverfillABuilding) {
  LiveBattle battle(kVaults);
  for (const char* building : {"vault", "unknown", "pit"}) battle.Place(building, 0, 0);
  using Loot = std::vector<std::pair<int32_t, int32_t>>;  // building and amount
  const auto spread = [&](bool includeMines) {
    Loot loot;
    const model::RaidableTO raidable =
        CreateDistributedRaidable(*battle.data, battle.setup.layout, kGold, 150, includeMines);
    for (const auto& each : raidable.buildings) {
      loot.emplace_back(each.buildingId, each.resource.at(0).amount);
    }
    return loot;
  };
  // The pit takes its 10 and the vault the remaining 140, although it holds 100. Without mines the
  // vault stops at 100 and the other 50 are dropped. The unknown building, number 2, gets no entry
  // in either case.
  EXPECT_EQ(spread(true), (Loot{{3, 10}, {1, 140}}));
  EXPECT_EQ(spread(false), (Loot{{1, 100}}));
}

TEST(ResourceDistribution, ExperienceComesFromWhatFellOrAfterAWinFromAll) {
  LiveBattle battle(R"(
      buildings { id: "dock" buildingUpgradePath_id: "shed" width: 2 height: 2 xpReward: 5
                  type: BuildingType_Shuttle base_entity { hp: 9 } })");
  battle.Place("keep", 20, 20);
  battle.Place("shed", 10, 20);
  battle.Place("shed", 30, 20);
  battle.Place("dock", 35, 20);  // no battle has one
  battle.Building(2).Status().SetHealth(0);
  battle.Tick();
  battle.Building(3).Status().SetHealth(0);  // and still listed
  // Without a win the two fallen sheds count, 4 + 4, whether or not a tick has passed since they
  // fell. With one it is 30 + 4 + 4 + 5, the standing keep and the dock included.
  EXPECT_EQ(CalculateDestructionXP(battle.World(), false), 8);
  EXPECT_EQ(CalculateDestructionXP(battle.World(), true), 43);
}

}  // namespace
}  // namespace vorn

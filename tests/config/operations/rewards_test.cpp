/*
 * Checks how rewards are stacked, traced back to their chests, turned into troop upgrade paths and
 * described for analytics. The tests build rewards by hand and, where tables are needed, a
 * GameData around them. A reward made by hand holds ids at first; veskel::Link has to resolve them
 * against the tables before a path can be looked up through it.
 */
#include "config/operations/rewards.h"

#include <gtest/gtest.h>

#include "config/game_data.h"
#include "records/record.h"

namespace vorn {
namespace {

using config::ResourceType;
using config::RewardSourceType;

config::CurrencyReward Currency(ResourceType type, int32_t amount) {
  config::CurrencyReward reward;
  reward.resource = config::Resource{type, amount};
  return reward;
}

config::ChestReward Chest(std::string id, int32_t quantity) {
  config::ChestReward reward;
  reward.chestId_id = std::move(id);
  reward.quantity = quantity;
  return reward;
}

// Currencies stack when type and amount are both equal, chests when the chest is the same. A
// building doesn't stack even with itself, and null stacks with nothing.
TEST(Rewards, StacksTheSameItem) {
  const auto gold = Currency(ResourceType::Gold, 100);
  const auto moreGold = Currency(ResourceType::Gold, 200);
  const auto alloy = Currency(ResourceType::Alloy, 100);
  const auto chest = Chest("crate", 1);
  const auto threeChests = Chest("crate", 3);
  const auto otherChest = Chest("box", 1);
  const config::CurrencyReward nothing;
  const config::BuildingReward building;

  EXPECT_TRUE(CanAggregate(&gold, &gold));
  EXPECT_FALSE(CanAggregate(&gold, &moreGold));
  EXPECT_FALSE(CanAggregate(&gold, &alloy));
  EXPECT_FALSE(CanAggregate(&gold, &nothing));
  EXPECT_TRUE(CanAggregate(&chest, &threeChests)) << "whatever their number";
  EXPECT_FALSE(CanAggregate(&chest, &otherChest));
  EXPECT_FALSE(CanAggregate(&chest, &gold));
  EXPECT_FALSE(CanAggregate(&building, &building));
  EXPECT_FALSE(CanAggregate(nullptr, &gold));
  EXPECT_FALSE(CanAggregate(&gold, nullptr));

  // The two differ just in where they come from, which matters to CanAggregateWithSource alone.
  auto bought = gold;
  bought.sourceType = RewardSourceType::IAP;
  EXPECT_TRUE(CanAggregate(&gold, &bought));
  EXPECT_FALSE(CanAggregateWithSource(&gold, &bought));
}

// A chest answers to its own id, to the kind it names and to the kinds in its faction overrides,
// including those after the first.
TEST(Rewards, FindsChestByAnyOfItsIds) {
  config::GameConfig config;
  config.clientChests.resize(3);
  config.clientChests[0].id = "plain";
  config.clientChests[1].id = "supply";
  config.clientChests[1].chest = "supply-kind";
  config.clientChests[1].supplyDrop = true;
  config.clientChests[1].factionOverrides.resize(2);
  config.clientChests[1].factionOverrides[1].chest = "supply-kind-l";
  // This supply drop has empty ids. A reward with an empty sourceId must not be taken for one of
  // its contents.
  config.clientChests[2].supplyDrop = true;
  const GameData data(std::move(config));

  for (const char* id : {"supply", "supply-kind", "supply-kind-l"}) {
    EXPECT_EQ(GetClientChestTemplateFromChestId(data, id), &data.clientChests[1]) << id;
  }
  EXPECT_EQ(GetClientChestTemplateFromChestId(data, "unknown"), nullptr);

  config::CurrencyReward reward;
  EXPECT_FALSE(IsFromSupplyDrop(data, reward)) << "from no chest at all";
  reward.sourceId = "plain";
  EXPECT_FALSE(IsFromSupplyDrop(data, reward));
  reward.sourceId = "supply-kind-l";
  EXPECT_TRUE(IsFromSupplyDrop(data, reward));
}

// The four paths stand for the cases: one with a rival, the rival itself, one without a rival and
// one whose rival id leads nowhere. The troop belongs to the sun, so asking for the moon means
// asking for the rival.
TEST(Rewards, UnlocksTheRivalForTheOtherFaction) {
  config::GameConfig config;
  config.factionConfigs.resize(2);
  config.factionConfigs[0].id = "sun";
  config.factionConfigs[1].id = "moon";
  config.troopIdentities.resize(1);
  config.troopIdentities[0].id = "knight";
  config.troopIdentities[0].faction_id = "sun";
  config.troopUpgradePaths.resize(4);
  config.troopUpgradePaths[0].id = "sun-knight";
  config.troopUpgradePaths[0].troopIdentity_id = "knight";
  config.troopUpgradePaths[0].rivalUpgradePath_id = "moon-knight";
  config.troopUpgradePaths[1].id = "moon-knight";
  config.troopUpgradePaths[2].id = "lone-knight";
  config.troopUpgradePaths[2].troopIdentity_id = "knight";
  config.troopUpgradePaths[3].id = "knight-of-a-lost-rival";
  config.troopUpgradePaths[3].troopIdentity_id = "knight";
  config.troopUpgradePaths[3].rivalUpgradePath_id = "taken-out-just-now";
  const GameData data(std::move(config));
  const config::FactionConfig* sun = &data.factionConfigs[0];
  const config::FactionConfig* moon = &data.factionConfigs[1];
  const auto* paths = data.troopUpgradePaths.data();

  config::TroopUnlockReward reward;
  // No path is named yet, so there is nothing to return.
  EXPECT_EQ(GetTroopUpgradePath(reward, sun), nullptr);
  reward.troopUpgradePath_id = "sun-knight";
  veskel::Link(reward, data.Root());
  EXPECT_EQ(GetTroopUpgradePath(reward, sun), &paths[0]);
  EXPECT_EQ(GetTroopUpgradePath(reward, moon), &paths[1]);
  // With this flag the troop's own faction counts instead of the player's, so the moon gets the
  // sun's path too.
  reward.useTroopFaction = true;
  EXPECT_EQ(GetTroopUpgradePath(reward, moon), &paths[0]);

  config::TroopUnlockReward withoutRival;
  withoutRival.troopUpgradePath_id = "lone-knight";
  veskel::Link(withoutRival, data.Root());
  // Without a rival the path itself serves the other faction.
  EXPECT_EQ(GetTroopUpgradePath(withoutRival, moon), &paths[2]);
  withoutRival.troopUpgradePath_id = "knight-of-a-lost-rival";
  // The id has changed since the last link, so the reference has to be resolved again.
  veskel::Link(withoutRival, data.Root());
  // A rival that is named but not in the tables gives null, not the path itself: the id alone
  // tells this case from the one above.
  EXPECT_EQ(GetTroopUpgradePath(withoutRival, moon), nullptr);
}

TEST(Rewards, DescribesAwardsForAnalytics) {
  using Parameters = std::map<std::string, std::string>;
  // The item group comes from the kind of source. A source that is a chest also counts as the
  // currency spent, one piece of it, and the second argument becomes the reward_source.
  auto chest = Chest("crate", 3);
  chest.sourceType = RewardSourceType::Chest;
  chest.sourceId = "bundle";
  EXPECT_EQ(GetAwardEventParameters(&chest, "scout"), (Parameters{
                                                          {"ig_item_group", "Chest"},
                                                          {"ig_item", "crate"},
                                                          {"ig_item_quantity", "3"},
                                                          {"reward_source", "scout"},
                                                          {"ig_currency_type_spend", "bundle"},
                                                          {"ig_currency_quantity_spend", "1"},
                                                      }));
  // Neither a chest as source nor a text for reward_source: those keys are left out, not sent
  // empty.
  auto gold = Currency(ResourceType::Gold, 100);
  gold.sourceType = RewardSourceType::Quest;
  EXPECT_EQ(
      GetAwardEventParameters(&gold, ""),
      (Parameters{{"ig_item_group", "Quest"}, {"ig_item", "Gold"}, {"ig_item_quantity", "100"}}));
  config::LeagueLevelReward league;
  league.level = 7;
  EXPECT_EQ(GetAwardEventParameters(&league, "")["ig_item"], "LeagueLevel7");
  // Null still gives the three basic keys, with a quantity of 1.
  EXPECT_EQ(GetAwardEventParameters(nullptr, ""),
            (Parameters{{"ig_item_group", ""}, {"ig_item", ""}, {"ig_item_quantity", "1"}}));
}

}  // namespace
}  // namespace vorn

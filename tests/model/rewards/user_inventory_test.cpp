/*
 * Checks how the inventory stacks, dates and applies rewards, and how boosts are counted across
 * the inventory and the profile. The boost tests send a profile through PopulateFromTO and
 * PopulateToTO again and again, because a boost held in two places must neither be doubled nor
 * lost on the way.
 */
#include "model/rewards/user_inventory.h"

#include <gtest/gtest.h>

#include "model/context/demo_player.h"
#include "model/context/demo_with.h"
#include "model/profile/user_rooster_data.h"
#include "model/rewards/user_boosts.h"

namespace vorn {
namespace {

using config::ResourceType;

config::ChestReward Chest(std::string id, int32_t quantity = 1) {
  config::ChestReward chest;
  chest.chestId_id = std::move(id);
  chest.quantity = quantity;
  return chest;
}

TEST(UserInventory, CountsWhatIsAlike) {
  const auto game = DemoGameWith(R"(clientChests { id: "crate" chest: "crate" })");
  DemoPlayer player(*game);
  UserInventory& inventory = player.user.Inventory();
  inventory.Add(Chest("crate", 3));
  inventory.Add(Chest("crate", 2));
  inventory.Add(Chest("supply-drop"));
  ASSERT_EQ(inventory.Items().size(), 2u);
  EXPECT_EQ(inventory.Items()[0].count, 5);
  // The quantities 3 and 2 have moved into the count of 5, so the stacked reward itself stands for
  // a single chest.
  EXPECT_EQ(veskel::As<config::ChestReward>(inventory.Items()[0].reward.get())->quantity, 1);

  const GameData& data = player.context.Data();
  EXPECT_TRUE(inventory.FindOwnedChest(*data.GetClientChestById("crate")));
  EXPECT_FALSE(inventory.FindOwnedChest(*data.GetClientChestById("silver-crystal")));
  const auto drops = inventory.GetSupplyDrops();
  ASSERT_EQ(drops.size(), 1u);
  // The pointer leads into the inventory's own list, so it is good only as long as that list is
  // unchanged.
  EXPECT_EQ(drops[0], &inventory.Items()[1]);
}

TEST(UserInventory, CountsForItsBadgeWhatCameSinceThePlayerLooked) {
  DemoPlayer player;
  player.now += std::chrono::milliseconds(500);
  UserInventory& inventory = player.user.Inventory();
  config::BattleBoosterReward rain, sunfall;
  rain.boost_id = "warm-rain";
  sunfall.boost_id = "sunfall";
  inventory.Add(rain);
  inventory.Add(sunfall);
  inventory.Add(Chest("copper-crystal"));  // the space bridge tells of it
  EXPECT_EQ(inventory.GetRoosterCount(), 2);
  player.user.RoosterData().SetRoosterToCurrentTime(RoosterType::InventoryViewTime,
                                                    /*andSave=*/false);
  // The clock has not moved since the items were added, so what came at the very moment of the
  // look counts as seen. A second later another rain counts as new.
  EXPECT_EQ(inventory.GetRoosterCount(), 0);
  player.now += std::chrono::seconds(1);
  inventory.Add(rain);
  EXPECT_EQ(inventory.GetRoosterCount(), 1);
}

TEST(UserInventory, AppliesWhatIsUsed) {
  DemoPlayer player;
  // The cap leaves room for the 50 gold, which can therefore be applied in full.
  player.World().caps = {{ResourceType::Gold, 1000}};
  UserInventory& inventory = player.user.Inventory();
  config::CurrencyReward gold;
  gold.resource = config::Resource{ResourceType::Gold, 50};
  inventory.Add(gold);

  int changes = 0;
  const Subscription onChanged = inventory.inventoryChanged.Subscribe([&changes] { ++changes; });
  const auto results = inventory.Consume(inventory.Items()[0].reward);
  ASSERT_TRUE(results);
  EXPECT_TRUE(results->applied);
  EXPECT_EQ(player.user.resources.Get(ResourceType::Gold), 50);
  EXPECT_TRUE(inventory.Items().empty());

  // The stack is gone, so there is nothing to use and no change is signalled: the counter stays at
  // 1.
  EXPECT_FALSE(inventory.Consume(gold));
  EXPECT_EQ(changes, 1);
}

struct BoostsTest : testing::Test, DemoPlayer {
  static model::PlayerTO Profile() {
    config::BattleBoosterReward booster;
    booster.boost_id = "sunfall";
    model::PlayerTO to;
    model::InventoryItemTO& item = to.inventory.Ensure().items.emplace_back();
    item.reward = booster;
    item.count = 2;
    // The two entries for "sunfall" add up to 2 and join the 2 of the inventory, which makes 4.
    // The id "no-boost" is unknown and must not appear.
    to.profileExtra.Ensure().boosts = {{"sunfall", 1}, {"no-boost", 4}, {"sunfall", 1}};
    return to;
  }
  int32_t Count() const {
    const auto boosts = user.Boosts().GetOwnedBoosts();
    // Gives -1 if an unknown boost is listed or "sunfall" appears twice, so a wrong list can't
    // pass for a count.
    return boosts.size() == 1 && boosts[0].boost->id == "sunfall" ? boosts[0].count : -1;
  }
};

TEST_F(BoostsTest, CountThoseOfTheInventory) {
  user.PopulateFromTO(Profile(), false);
  EXPECT_EQ(Count(), 4);
  // Once.
  user.PopulateFromTO(user.PopulateToTO(), false);
  EXPECT_EQ(Count(), 4);
  user.Boosts().SpendBoost("sunfall");
  user.PopulateFromTO(user.PopulateToTO(), false);
  EXPECT_EQ(Count(), 3);
  // Out of the inventory they are still the same.
  user.Inventory().Consume(user.Inventory().Items()[0].reward);
  // Using the inventory item moves its boosts to the others without changing the sum, and the next
  // round trip must keep it so.
  EXPECT_EQ(Count(), 3);
  user.PopulateFromTO(user.PopulateToTO(), false);
  EXPECT_EQ(Count(), 3);
}

TEST_F(BoostsTest, CantBeSpentWithoutAny) {
  int changes = 0;
  const Subscription onChanged = user.Boosts().changed.Subscribe([&changes] { ++changes; });
  user.Boosts().SpendBoost("sunfall");
  EXPECT_EQ(changes, 0);
  user.Boosts().AddBoost("sunfall", 1);
  user.Boosts().SpendBoost("sunfall");
  user.Boosts().SpendBoost("sunfall");
  // Adding one and spending it are the two changes. Spending with none left, before and after, is
  // ignored without a signal.
  EXPECT_EQ(changes, 2);
  EXPECT_TRUE(user.Boosts().GetOwnedBoosts().empty());
}

}  // namespace
}  // namespace vorn

/*
 * Checks which shop tabs and items a player sees, where a chest is sold, and what the badges
 * count. A small config with tabs for both factions, a hidden tab and a free daily item is laid
 * over the demo data, and the player belongs to "vorthane". Requirements and faction decide what
 * is on sale, while stock, cooldown and the number already built decide the badges.
 */
#include "model/shop/shop_config_utils.h"

#include <gtest/gtest.h>

#include "model/context/demo_player.h"
#include "model/context/demo_with.h"
#include "model/offers/user_scheduled_items.h"
#include "model/profile/player_faction.h"
#include "model/shop/shop_badges.h"

namespace vorn {
namespace {

using namespace std::chrono_literals;

const GameData& ShopData() {
  // Built on first use and kept for the whole run, as the players of all ShopTest cases refer to
  // it.
  static const auto data = DemoGameWith(R"(
      shopChests { id: "for-gold" chestIds: "silver-crystal-vorthane"
                   cost { type: ResourceType_Gold amount: 100 } }
      shopCategories { id: "raid" categoryType: ShopCategoryType_ShopCategoryRaid }
      shopCategories { id: "secret" visibilityrequirement_id: "never" }
      shopCategories { id: "common" categoryType: ShopCategoryType_ShopCategoryTypeCrystal
                       items { chest_id: "buy-core-crystal" }
                       items { building_id: "mortar-2" requirement_id: "is-vorthane" }
                       items { building_id: "mortar-3" requirement_id: "is-lumarch" } }
      shopCategories {
        id: "own" categoryType: ShopCategoryType_ShopCategoryTypeCrystal faction_id: "vorthane"
        items { chest_id: "buy-copper-crystal" }
        items { chest_id: "for-gold" }
        items { chest_id: "for-gold" requirement_id: "never" }
        groupItems { items { chest_id: "daily-supply-drop" itemId: "daily"
                             scheduledCoolDownInHours: 24 } } })");
  return *data;
}

struct ShopTest : testing::Test, DemoPlayer {
  ShopTest() : DemoPlayer(ShopData()) {
    user.Faction().SetFaction(ShopData().GetFactionConfigById("vorthane"));
  }
  std::string Tabs() {
    std::string ids;
    for (const auto* tab : ShopConfigUtils::GetShopCategories(context)) ids += tab->id + " ";
    return ids;
  }
};

TEST_F(ShopTest, SortsItsTabsByTypeWithTheUsersCrystalsFirst) {
  // "own" and "common" have the same type, but the tab of the user's faction goes first although
  // the config lists it last. "secret" is missing because of its requirement, and "raid" until the
  // feature below is on.
  EXPECT_EQ(Tabs(), "defences walls economy army resources own common diamonds ");
  // Asking by type finds the raid tab even while the list of tabs leaves it out.
  EXPECT_EQ(
      ShopConfigUtils::GetShopCategoriesByType(context, config::ShopCategoryType::ShopCategoryRaid)
          .size(),
      1u);
  context.clientFeatures.DebugForceFeatureEnabled(ClientFeatureType::DorvatStore, true);
  EXPECT_TRUE(Tabs().ends_with("diamonds raid "));
}

TEST_F(ShopTest, KnowsWhereThingsAreSold) {
  EXPECT_EQ(ShopConfigUtils::GetChestShopCategory(context)->id, "own");
  EXPECT_EQ(ShopConfigUtils::GetChestShopCategory(context, "buy-core-crystal")->id, "common");
  EXPECT_EQ(ShopConfigUtils::GetChestShopCategory(context, "unknown"), nullptr);
  EXPECT_EQ(ShopConfigUtils::GetIAPShopCategory(context)->id, "diamonds");
  // The shop entry names just "silver-crystal-vorthane", yet asking for the plain crystal leads to
  // it.
  EXPECT_EQ(
      ShopConfigUtils::GetShopChestItem(context, ShopData().GetClientChestById("silver-crystal"))
          ->id,
      "for-gold")
      << "by the kind of one faction";
}

TEST_F(ShopTest, SellsNoBuildingOfTheOtherSide) {
  EXPECT_EQ(ShopConfigUtils::GetBuildingsOnSale(context).back()->id, "mortar-2");
  // Item 2 is "mortar-3", which requires the other faction; the list of buildings therefore ends
  // with "mortar-2".
  const config::ShopCategoryItem& others = ShopData().GetShopCategoryById("common")->items.at(2);
  EXPECT_EQ(ShopConfigUtils::GetRoosterCountForItem(user, others), 0);
}

TEST_F(ShopTest, PutsABadgeOnFreeCrystalsThatAreReadyAndOnAffordableOnes) {
  user.resources.Set(config::ResourceType::Premium, 1000);
  EXPECT_EQ(ShopConfigUtils::GetRoosterCountForChestShopCategory(user), 1);
  EXPECT_TRUE(ShopConfigUtils::GetTimesWhenFreeCrystalsBecomeAvailable(user).empty());
  user.resources.Set(config::ResourceType::Gold, 100);
  // The free daily crystal and "for-gold" at 100 gold make two. The second "for-gold" has a
  // requirement that isn't met and adds nothing.
  EXPECT_EQ(ShopConfigUtils::GetRoosterCountForChestShopCategory(user), 2);
  EXPECT_EQ(ShopConfigUtils::GetFreeCrystalCount(user), 1) << "the affordable one has its price";

  user.ScheduledItems().PurchaseItem("daily", DateTimeToUnixMs(now - 5h));
  // The daily one is cooling down, which leaves the affordable one. Bought 5 hours ago with a
  // cooldown of 24, it is ready in 19.
  EXPECT_EQ(ShopConfigUtils::GetRoosterCountForChestShopCategory(user), 1);
  EXPECT_EQ(ShopConfigUtils::GetFreeCrystalCount(user), 0);
  EXPECT_EQ(ShopConfigUtils::GetTimesWhenFreeCrystalsBecomeAvailable(user).at(0).availableAt,
            now + 19h);
}

TEST(ShopBadge, CountsAChestThatTwoTabsSellOnce) {
  const auto data = DemoGameWith(R"(
      shopChests { id: "for-gold" chestIds: "copper-crystal"
                   cost { type: ResourceType_Gold amount: 100 } }
      shopCategories { id: "first" items { chest_id: "for-gold" } }
      shopCategories { id: "second" items { chest_id: "for-gold" } })");
  DemoPlayer player(*data);
  player.user.resources.Set(config::ResourceType::Gold, 0);
  // Other items may carry badges too, so the count without gold is the base for the comparison.
  const int32_t others = ShopConfigUtils::GetShopRoosterCount(player.user);
  player.user.resources.Set(config::ResourceType::Gold, 100);
  // Both tabs offer the chest that 100 gold can buy, but it raises the sum by one and not by two.
  EXPECT_EQ(ShopConfigUtils::GetShopRoosterCount(player.user), others + 1);
}

TEST_F(ShopTest, PutsABadgeOnABuildingThatLacksOnlyItsPrice) {
  const config::ShopCategoryItem& tower = ShopData().GetShopCategoryById("defences")->items.at(0);
  EXPECT_EQ(ShopConfigUtils::GetRoosterCountForItem(user, tower), 1);
  // Twenty towers take the badge away, so the number already standing matters as well as the
  // requirements.
  for (int built = 0; built < 20; ++built) World().Build(*tower.building());
  EXPECT_EQ(ShopConfigUtils::GetRoosterCountForItem(user, tower), 0);
}

}  // namespace
}  // namespace vorn

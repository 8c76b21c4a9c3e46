/*
 * Tests which entries a shop category lists and in what order. Sales and live offers come first
 * and locked buildings last, while entries that can't be bought or hold nothing are left out.
 * Listed turns the result of GetShopEntries into one string, so a single comparison covers
 * content, grouping and order.
 */
#include "screens/shop/shop_entries.h"

#include <algorithm>

#include "screens/shop/shop_scene.h"

namespace vorn {
namespace {

class ShopEntries : public ShopScene {
 protected:
  // The categories keep the rules apart. The sku "unlisted" has no store product, unlike "listed";
  // the requirement "never" fails; and hideTimeLimitedChests keeps the sales out of a category, so
  // that only its own items are compared.
  ShopEntries()
      : ShopScene(R"(
      inAppPurchaseSkus { id: "listed" googlePlaySku { value: "store.listed" } }
      inAppPurchaseBundles { id: "listed" sku_id: "listed" }
      inAppPurchaseSkus { id: "unlisted" }
      inAppPurchaseBundles { id: "unlisted" sku_id: "unlisted" }
      shopCategories {
        id: "buildings" items { building_id: "arc-coil-1" } items { building_id: "mortar-1" }
        items { building_id: "flak-nest-1" } items { building_id: "mine-1" } }
      shopCategories {
        id: "groups" hideTimeLimitedChests: true
        items { chest_id: "buy-core-crystal" } items { resourceBundle_id: "gold-half" }
        groupItems {}
        groupItems { items { chest_id: "buy-copper-crystal" } items { chest_id: "buy-silver-crystal" } }
        groupItems { items { chest_id: "buy-copper-crystal" }
                     items { chest_id: "buy-silver-crystal" requirement_id: "never" } } }
      shopCategories { id: "chests" items { chest_id: "buy-copper-crystal" }
                       items { chest_id: "buy-silver-crystal" } }
      shopChests { id: "cheap-silver" chestIds: "silver-crystal"
                   cost { type: ResourceType_Premium amount: 139 } }
      shopChests { id: "open-silver" chestIds: "silver-crystal"
                   cost { type: ResourceType_Premium amount: 300 } }
      shopCategories { id: "beside a sale" items { chest_id: "cheap-silver" }
                       items { chest_id: "open-silver" }
                       items { chest_id: "buy-silver-crystal" itemId: "daily"
                               scheduledCoolDownInHours: 24 } }
      shopChests { id: "of-tomorrow" chestIds: "of-tomorrow" }
      shopCategories { id: "without content" hideTimeLimitedChests: true
                       items { chest_id: "of-tomorrow" } items { chest_id: "cheap-silver" } }
      shopCategories { id: "paid" items { inAppPurchaseBundle_id: "listed" } }
      shopCategories { id: "unlisted" items { inAppPurchaseBundle_id: "unlisted" }
                       items { inAppPurchaseTimeline_id: "first-days" } })") {}

  // Joins the items of an entry with "+" and ends the entry with a space: "a+b c " is a pair
  // followed by a single item. An item fills one of these id fields, so adding them all up gives
  // just that id. An entry without items would leave no trace in the string.
  static std::string Listed(std::string_view category) {
    std::string ids;
    for (const auto& entry : GetShopEntries(Category(category))) {
      for (const config::ShopCategoryItem& item : entry.items) {
        ids += item.building_id + item.resourceBundle_id + item.chest_id +
               item.inAppPurchaseBundle_id + item.timeLimitedBundleId + item.timeLimitedChestId;
        // Compares addresses rather than ids, so the last item is found even if an id occurs twice
        // in the group.
        ids += &item == &entry.items.back() ? " " : "+";
      }
    }
    return ids;
  }
};

TEST_F(ShopEntries, AreWhatThePlayerMaySeeInTheirOrder) {
  PublishLiveOffers();
  User().resources.Set(config::ResourceType::Gold, 100);  // the mortar is too dear, but not locked
  // Among the buildings, those he can have keep their order and the two locked ones follow in
  // theirs. In "groups" the empty group goes, and so does the whole group with one failing
  // requirement. In "chests" the silver crystal gives way to its own sale, while copper stays.
  // "unlisted" ends up empty, since its bundle has no store product and its timeline isn't
  // running.
  const std::pair<const char*, const char*> kCases[] = {
      {"buildings", "mortar-1 mine-1 arc-coil-1 flak-nest-1 "},
      {"groups", "buy-copper-crystal+buy-silver-crystal gold-half "},
      {"chests", "silver-sale copper-cluster buy-copper-crystal "},
      // A cheaper one, one for whom his castle still keeps from the sale, and one a day.
      {"beside a sale", "silver-sale copper-cluster cheap-silver open-silver buy-silver-crystal "},
      {"without content", "cheap-silver "},
      {"paid", "market-day call-to-arms listed "},
      {"unlisted", ""},
  };
  for (const auto& [category, expected] : kCases) EXPECT_EQ(Listed(category), expected) << category;
}

TEST_F(ShopEntries, HoldNothingForMoneyWherePurchasesAreOff) {
  const auto isOffered = [](std::string_view id) {
    // Looks for the category by its address, so both calls must refer to the same game data.
    // Exactly one match also rules out a category listed twice.
    return std::ranges::count(GetOfferedShopCategories(), &Category(id)) == 1;
  };
  EXPECT_TRUE(isOffered("paid"));
  // From here on purchases for money are off. Crystals are paid for in the game's own currency, so
  // their category has to stay.
  Online().Context().device.resolve = [](const auto&) { return true; };
  EXPECT_FALSE(isOffered("paid"));
  EXPECT_TRUE(isOffered("chests"));
  EXPECT_EQ(Listed("paid"), "");
}

}  // namespace
}  // namespace vorn

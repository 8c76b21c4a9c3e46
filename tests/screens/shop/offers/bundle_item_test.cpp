/*
 * Checks that MakeDistinctItems merges the repeated items of a bundle and that BundleItem shows
 * the sum: 200 diamonds listed twice read x400.
 */
#include "screens/shop/offers/bundle_item.h"

#include "config/game_data.h"
#include "model/offers/bundle_contents.h"
#include "ui/support/ui_scene.h"

namespace vorn {
namespace {

TEST(BundleItem, CountsWhatAnOfferHoldsOnce) {
  UiScene scene({.moreConfig = R"(inAppPurchaseBundles {
    id: "mixed" items_id: ["two-sunfalls", "two-sunfalls", "diamonds-200", "diamonds-200"] })"});
  auto& item = *scene.Show(R"(<use template="ui/shop/offers/item" width="300"><Panel/></use>)")
                    .Get<BundleItem>();
  std::string shown;
  for (const ItemCounts& entry : MakeDistinctItems(*Data().GetInAppPurchaseBundleById("mixed"))) {
    // One widget serves all entries, so each Setup has to replace the texts of the entry before.
    item.Setup(entry);
    shown += scene.TextOf("itemName") + " " + scene.TextOf("xQuantity") + ", ";
  }
  EXPECT_EQ(shown, "Sunfall x4, Diamonds x400, ");
}

}  // namespace
}  // namespace vorn

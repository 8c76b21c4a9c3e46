/*
 * Withdraws a live offer while its dialog is open, and expects the buy button to answer that the
 * offer has ended and nothing was charged.
 */
#include "screens/shop/offers/time_limited_bundle_dialog.h"

#include "screens/shop/shop_scene.h"

namespace vorn {
namespace {

using OfferDialog = ShopScene;

TEST_F(OfferDialog, SellsNothingThatTheOperatorsHaveWithdrawn) {
  PublishLiveOffers();
  ASSERT_TRUE(TimeLimitedBundleDialog::ShowInProgress(CollectOffers().at(0), ""));
  RunSeconds(1);
  WithdrawLiveOffers();
  Tap("buyButton");
  RunSeconds(1);
  EXPECT_EQ(DialogOnTop(), "BasicDialog");
  EXPECT_EQ(TextOf("body"), "Don't worry, you haven't been charged! (This offer has ended)");
}

}  // namespace
}  // namespace vorn

/*
 * Checks which message follows a declined chest: the offer is said to have ended only if the
 * purchase names a sale and that sale is no longer live.
 */
#include "screens/shop/premium/buy_chest.h"

#include "screens/shop/shop_scene.h"

namespace vorn {
namespace {

// The server says nothing of why it has declined.
TEST_F(ShopScene, ADeclinedChestIsAnOfferThatHasEndedOnlyIfItHas) {
  const auto tell = [this](const std::string& saleId) {
    TellOfDeclinedChest(
        {.chest = *Data().GetShopChestById("buy-silver-crystal"), .timeLimitedChestId = saleId});
    RunFrames(2);
    std::string text = TextOf("body");
    // Closes the message, so that the next call reads its own text.
    ui.CloseAllDialogs();
    RunSeconds(1);
    return text;
  };
  PublishLiveOffers();
  EXPECT_EQ(tell(""), "It didn't work. You have paid nothing.");
  EXPECT_EQ(tell("silver-sale"), "It didn't work. You have paid nothing.");
  WithdrawLiveOffers();
  EXPECT_EQ(tell("silver-sale"), "This offer has just ended. You have paid nothing.");
}

}  // namespace
}  // namespace vorn

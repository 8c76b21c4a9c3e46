/*
 * Covers buying, gifting and opening chests. The price leaves the stock with the request, and an
 * error reply gives it back. Buying and gifting also hold a curtain lock, counted in curtainLocks,
 * until the reply or the loss of the connection. Opening takes the chest out of the inventory
 * before the reply and puts it back on a refusal. The sums rest on a start of 100 premium and a
 * price of 50.
 */
#include "net/commands/shop/chest_commands.h"

#include <gtest/gtest.h>

#include "model/offers/user_scheduled_items.h"
#include "model/rewards/user_inventory.h"
#include "model/rewards/user_records.h"
#include "model/shop/chest_purchase.h"
#include "net/support/test_client.h"

namespace vorn {
namespace {

using config::ResourceType;

// Refers into the client's game data, so the client must outlive the reference.
const config::ShopChestItem& CopperCrystal(TestClient& client) {
  return *client.Data().GetShopChestById("buy-copper-crystal");
}

TEST(BuyChestCommand, PaysAtOnceAndHoldsTheCurtainUntilTheReply) {
  TestClient client;
  // An explicitly empty cost is turned down with no result, whereas leaving the cost out, as
  // below, charges the 50 of the chest.
  EXPECT_FALSE(
      BuyChestCommand::Request(client.Online(), {.chest = CopperCrystal(client), .cost = {}}));

  const auto result = BuyChestCommand::Request(client.Online(),
                                               {.chest = CopperCrystal(client), .itemId = "daily"});

  EXPECT_EQ(client.User().resources.Get(ResourceType::Premium), 50);
  // The profile and the request must hold the same time of purchase.
  EXPECT_EQ(client.User().ScheduledItems().GetLastPurchaseTimeForItem("daily"),
            client.Last().buyChest->buyAtTime);
  EXPECT_EQ(client.Tracked("ig.buy").at(0).at("ig_currency_quantity_spend"), "50");
  EXPECT_EQ(client.curtainLocks, 1);
  client.Answer("buyChest {}");
  EXPECT_TRUE(result->Response()->buyChest);
  EXPECT_EQ(client.curtainLocks, 0);
}

TEST(ChestCommands, GiveWhatIsInEachInMockedPlayAndNoKillTakesIt) {
  TestClient client({.start = Start::Mocked});
  config::ChestReward owned;
  owned.chestId_id = "copper-crystal";
  client.User().Inventory().Add(owned);

  // The second tap finds no owned chest left to open, so only its purchase counts.
  for (int tap = 0; tap < 2; ++tap) {
    BuyChestCommand::Request(client.Online(), {CopperCrystal(client)});
    ConsumeChestCommand::CreateAndExecute(client.Online(), owned, false);
  }
  // No frame has run since the taps, so Pause itself must see to it that the kill right after it
  // loses nothing.
  client.Online().Pause();  // in the same frame
  client.Restart(TestClient::Ending::Killed);
  client.Online().StartPlayingMocked();

  EXPECT_TRUE(client.User().Inventory().Items().empty());
  // Two chests are bought for 50 each, and with the owned one three are opened for 100 each: 100 -
  // 100 + 300 = 300.
  EXPECT_EQ(client.User().resources.Get(ResourceType::Premium), 100 - 2 * 50 + 3 * 100);
}

TEST(GiftChestCommand, ReleasesTheCurtainWhenTheConnectionIsLost) {
  TestClient client;
  const auto result =
      GiftChestCommand::Request(client.Online(), {CopperCrystal(client)}, "ada", "Enjoy");
  EXPECT_EQ(client.Last().giftChest->recipientClide, "ada");
  EXPECT_EQ(client.User().resources.Get(ResourceType::Premium), 50);
  EXPECT_EQ(client.curtainLocks, 1);

  client.GoOffline();
  // The lost connection ends the request as well, and the lock has to go with it, or the curtain
  // would stay closed.
  EXPECT_TRUE(result->Offline());
  EXPECT_EQ(client.curtainLocks, 0);
}

TEST(ChestCommands, GiveThePriceBackForWhatTheServerRefuses) {
  const std::string refused = "status: RespStatus_SERVER_ERROR ";
  // The price comes back for an error status, whether or not the reply also holds the parts of a
  // success. The empty reply has no error status, so the 50 stay spent.
  for (const std::string& reply : {refused, refused + "buyChest {} giftChest {}", std::string()}) {
    for (const bool isGift : {true, false}) {
      SCOPED_TRACE(reply);
      TestClient client;
      const ChestPurchase purchase{.chest = CopperCrystal(client), .itemId = "daily"};
      isGift ? GiftChestCommand::Request(client.Online(), purchase, "ada", "Enjoy")
             : BuyChestCommand::Request(client.Online(), purchase);
      EXPECT_EQ(client.User().resources.Get(ResourceType::Premium), 50);
      client.Answer(reply);
      EXPECT_EQ(client.User().resources.Get(ResourceType::Premium), reply.empty() ? 50 : 100);
      if (isGift || reply.empty()) continue;
      // The time of purchase goes back to 0 along with the price, otherwise the daily item would
      // still count as bought.
      EXPECT_EQ(client.User().ScheduledItems().GetLastPurchaseTimeForItem("daily"), 0)
          << "he can have it at once";
    }
  }
}

TEST(ConsumeChestCommand, TakesTheChestOutAndHandsOnWhatWasInIt) {
  TestClient client;
  UserInventory& inventory = client.User().Inventory();
  config::ChestReward chest;
  chest.chestId_id = "copper-crystal";
  inventory.Add(chest);

  ConsumeChestCommand::CreateAndExecute(client.Online(), inventory.Items().at(0).reward, false);

  EXPECT_TRUE(inventory.Items().empty());
  EXPECT_TRUE(client.Last().consumeInventoryChest->reward);
  // What was in the chest comes as notifications in the reply, and its reward joins the recent
  // ones under its own id.
  client.Answer(R"(consumeInventoryChest { generatedRewardNotifications {
      id: "n1" type: NotificationType_Reward
      reward { id: "r1" rewardTemplate { [com.tavrin.vorn.config.playerXPReward] { xp: 5 } } } } })");
  EXPECT_EQ(client.User().Records().recentRewards.at(0)->id, "r1");

  inventory.Add(chest);
  ConsumeChestCommand::CreateAndExecute(client.Online(), inventory.Items().at(0).reward, false);
  // The error status decides, although the reply also holds a consumeInventoryChest part.
  client.Answer("status: RespStatus_SERVER_ERROR consumeInventoryChest {}");
  EXPECT_EQ(inventory.Items().at(0).count, 1) << "the server still has it";
}

}  // namespace
}  // namespace vorn

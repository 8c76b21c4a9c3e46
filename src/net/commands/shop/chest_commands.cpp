/*
 * Buys, gives away and opens chests. Spending and taking happen on the device while the request is
 * built, and the response handler makes up for them if the server refuses: the price is returned,
 * or the chest put back. Purchases with an untyped cost end with nullopt before a request is made.
 * In mocked play the builder grants the contents of bought and opened chests, and a gift gets a
 * made-up reply.
 */
#include "net/commands/shop/chest_commands.h"

#include "foundation/logging/logger.h"
#include "model/notifications/notifications_manager.h"
#include "model/offers/user_scheduled_items.h"
#include "model/rewards/reward_claims.h"
#include "model/shop/chest_purchase.h"
#include "net/client/refusal.h"
#include "net/commands/rewards/mocked_rewards.h"
#include "net/online_state.h"

namespace vorn {
namespace {

bool HasTypedCost(const ChestPurchase& purchase, std::string_view command) {
  if (purchase.cost.type != config::ResourceType::NA) return true;
  Logger::WarnCh(LogChannels::IAP, command,
                 "Attempted to purchase with a Cost with no Resource Type");
  return false;
}

}  // namespace

std::optional<VornServiceResult> BuyChestCommand::Request(OnlineState& online,
                                                          const ChestPurchase& purchase) {
  if (!HasTypedCost(purchase, "BuyChestCommand")) return std::nullopt;
  const auto build = [&](VornServiceReq& req) {
    auto& body = req.buyChest.Ensure();
    body.shopChestId = purchase.chest.id;
    body.costs = {purchase.cost};
    body.buyAtTime = online.NowMs();
    body.itemId = purchase.itemId;
    body.timeLimitedChestId = purchase.timeLimitedChestId;
    // Takes the time already put in the body, so that the profile works with the moment the server
    // is told.
    BuyChest(online.User(), purchase, body.buyAtTime);
    if (online.Mocked()) OpenMockedChests(online.User());
  };
  // Read before Execute, because building the request carries out the new purchase. 0 stands for
  // an item without an earlier one.
  const int64_t lastBought =
      online.User().ScheduledItems().GetLastPurchaseTimeForItem(purchase.itemId).value_or(0);
  // Owns copies of what it needs, as purchase may be gone when the answer comes.
  const auto onResponse = [&online, lastBought, cost = purchase.cost,
                           itemId = purchase.itemId](const VornServiceResp& resp) {
    if (!WasRefused(resp)) return;
    online.User().resources.Add({&cost, 1});
    // Puts back the earlier time: if the item was last bought at 1000 and this attempt was made at
    // 5000, a refusal sets it to 1000 again. With an empty item id there is no time to restore.
    if (!itemId.empty()) online.User().ScheduledItems().PurchaseItem(itemId, lastBought);
  };
  return online.Execute(ReqRepType::BuyChest, build, {.onResponse = onResponse, .curtain = true});
}

std::optional<VornServiceResult> GiftChestCommand::Request(OnlineState& online,
                                                           const ChestPurchase& purchase,
                                                           const std::string& recipientClide,
                                                           const std::string& message) {
  if (!HasTypedCost(purchase, "GiftChestCommand")) return std::nullopt;
  const auto build = [&](VornServiceReq& req) {
    auto& body = req.giftChest.Ensure();
    body.shopChestId = purchase.chest.id;
    body.costs = {purchase.cost};
    body.recipientClide = recipientClide;
    body.message = message;
    body.timeLimitedChestId = purchase.timeLimitedChestId;
    GiftChest(online.User(), purchase);
  };
  const auto onResponse = [&online, cost = purchase.cost](const VornServiceResp& resp) {
    if (WasRefused(resp)) online.User().resources.Add({&cost, 1});
  };
  const auto mockedReply = [] {
    VornServiceResp resp;
    // Present but empty, so that whoever tests the reply for a gift body finds one.
    resp.giftChest.Ensure();
    return resp;
  };
  return online.Execute(ReqRepType::GiftChest, build,
                        {.onResponse = onResponse, .mockedReply = mockedReply, .curtain = true});
}

VornServiceResult ConsumeChestCommand::CreateAndExecute(
    OnlineState& online, const veskel::Box<config::BaseReward>& chest, bool withTransition) {
  const auto build = [&](VornServiceReq& req) {
    req.consumeInventoryChest.Ensure().reward = chest;
    // Without a result nothing was taken, so mocked play opens nothing.
    const bool isTaken = ConsumeInventory(online.User(), chest).has_value();
    if (isTaken && online.Mocked()) OpenMockedChests(online.User());
  };
  const auto onResponse = [&online, chest](const VornServiceResp& resp) {
    if (WasRefused(resp)) return PutBackChest(online.User(), chest);
    // A reply without this part brings no generated rewards to show.
    if (!resp.consumeInventoryChest) return;
    for (const auto& notification : resp.consumeInventoryChest->generatedRewardNotifications) {
      online.Context().Notifications().Add(notification, NotificationPeriod::Live);
    }
  };
  return online.Execute(ReqRepType::ConsumeInventoryChest, build,
                        {.onResponse = onResponse, .curtain = withTransition});
}

}  // namespace vorn

// What he buys, and is given.

#include <fmt/format.h>

#include "config/game_data.h"
#include "config/operations/resources.h"
#include "gateway/support/random_player.h"
#include "gateway/support/test_store.h"
#include "model/offers/honoured_purchase.h"
#include "model/rewards/user_inventory.h"
#include "model/rewards/user_records.h"
#include "model/shop/chest_purchase.h"
#include "net/client/refusal.h"
#include "net/commands/offers/offer_commands.h"
#include "net/commands/offers/purchase_commands.h"
#include "net/commands/rewards/promo_codes.h"
#include "net/commands/rewards/reward_commands.h"
#include "net/commands/shop/chest_commands.h"
#include "net/online_state.h"
#include "records/record.h"

namespace vorn {
namespace {

// A store that takes every payment. The player himself sees to what the server answers.
class WillingStore : public PurchaseFlow {
  commands::StoreType GetStoreType() const override { return commands::StoreType::GOOGLE_PLAY; }
  // Every product has the same price. The outer braces make the optional and the inner ones the
  // price, so this is never empty.
  std::optional<LocalPrice> FindPrice(const std::string&) const override { return {{"EUR", "1"}}; }
  void OnConsume(const std::string&) override {}
  void FinishAtStore(const StorePurchase&) override {}
  void OnConsumeFinished(const commands::RespConsumePurchase&) override {}
} willingStore;

}  // namespace

// The chances build on each other: 1/5 goes to real money, then 1/8 of the remaining 4/5 to the
// promo code, which is 1/10 of all calls. The other 7/10 are shared by topups, sales and ordinary
// chests.
void RandomPlayer::Shop() {
  const auto* sale = Any(online_.Context().Live().timeLimitedChests);
  if (OneIn(5)) return BuyWithMoney();
  if (OneIn(8)) {
    RedeemPromoCode::Send(online_, "ostvale");
  } else if (user_.profileExtra.freeBattleStoneTopups > 0 && OneIn(4)) {
    FreeTopupCommand::CreateAndEnqueue(online_);
  } else if (sale && OneIn(3)) {
    const ChestPurchase purchase{.chest = *sale->shopChest, .timeLimitedChestId = sale->id};
    if (Afford(&purchase.cost)) BuyChestCommand::Request(online_, purchase);
  } else {
    const config::ShopChestItem& chest = *Any(data_.shopChests);
    // A chest without a price is asked for by its own id as the item, while one with a price
    // leaves the item empty.
    const ChestPurchase purchase{.chest = chest,
                                 .itemId = HasCost(chest.cost.get()) ? "" : chest.id};
    if (Afford(&purchase.cost)) BuyChestCommand::Request(online_, purchase);
  }
}

void RandomPlayer::BuyWithMoney() {
  const auto& bundle = *Any(data_.inAppPurchaseBundles);
  const auto* offer = Any(online_.Context().Live().timeLimitedBundles);
  // The order id joins the time and a random number, so that two purchases within one millisecond
  // still differ. The receipt is signed with the default key, the one that TestGateway trusts, and
  // carries his clide.
  const std::string receipt =
      SignedReceipt(fmt::format("{}.{}", online_.NowMs(), random_()), bundle.sku_id, user_.clide);
  // A null offer stands for a plain purchase. That happens half the time, and also when no offer
  // is running.
  StartPurchaseCommand::Request(online_, willingStore, bundle, OneIn(2) ? offer : nullptr);
  Await(ConsumePurchaseCommand::CreateAndExecute(online_, willingStore, {bundle.sku_id, receipt}),
        [this](const VornServiceResult& result) {
          if (!result.Response() || WasRefused(*result.Response())) return;
          // What counts is the list in the reply and not what he asked for, so a purchase that the
          // server leaves out isn't counted.
          for (const auto& purchase : result.Response()->consumePurchase->consumedPurchases) {
            CountHonouredPurchase(user_, purchase);
          }
        });
}

// Not all: some are to wait for the next login.
void RandomPlayer::TakeRewards() {
  // The loop runs over a copy, since stashing or claiming may change the list of recent rewards
  // under it.
  for (const GrantedReward& reward : std::vector(user_.Records().recentRewards)) {
    if (reward->claimed || OneIn(4)) continue;
    const config::BaseReward* record = reward->rewardTemplate.get();
    if (GetRewardClaimMode(online_.Context(), record) == RewardClaimMode::Stash) {
      const auto* currency = veskel::As<config::CurrencyReward>(record);
      // The gain is told to the ledger before the command goes out. Rewards other than currency
      // are stashed without a word to it.
      if (currency) ledger.TellGain(*currency->resource);
      StashRewardCommand::CreateAndEnqueue(online_, *reward);
    } else {
      ClaimRewardCommand::CreateAndEnqueue(online_, *reward);
    }
  }
}

void RandomPlayer::UseInventory() {
  const model::InventoryItemTO* item = Any(user_.Inventory().Items());
  if (!item) return;
  // The reward gets a box of its own, as consuming it may take the item out of the inventory and
  // leave the pointer dangling.
  const veskel::Box<config::BaseReward> reward = item->reward;
  const auto* currency = veskel::As<config::CurrencyReward>(reward.get());
  if (currency && !HasRoomFor(*currency->resource)) return;  // he would be asked
  if (veskel::As<config::ChestReward>(reward.get())) {
    ConsumeChestCommand::CreateAndExecute(online_, reward, /*withTransition=*/false);
  } else {
    ConsumeInventoryCommand::CreateAndEnqueue(online_, reward);
  }
}

}  // namespace vorn

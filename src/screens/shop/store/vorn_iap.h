// The scene's service for purchases with real money. The server hears of one, the store takes the
// payment, the server checks the receipt and grants the goods, and only then the store is told to
// forget it. Whatever breaks off in between, the store delivers again at the next start.
#pragma once

#include <map>
#include <set>
#include <string>
#include <vector>

#include "foundation/time/date_time.h"
#include "net/commands/offers/purchase_commands.h"
#include "platform/store/store_plugin.h"
#include "screens/shop/store/store_prices.h"
#include "ui/curtain/patient_curtain.h"

namespace vorn {

class Session;
class UserTimeline;

class VornIAP : private PurchaseFlow {
 public:
  void Initialise();  // once
  void Connect(Session& session);
  void QueryInventory();  // at each login, and when the config may have other products

  std::string GetPriceStr(const config::InAppPurchaseSku& sku) const {
    return prices_.GetPriceStr(sku);
  }

  // Through what the player has come to a bundle.
  struct Origin {
    std::string title;  // of the offer, in the player's language; may be empty
    std::string trafficSource;
    const UserTimeline* timeline = nullptr;
    const liveconfig::TimeLimitedBundle* offer = nullptr;
  };
  // Ends with the session. Another start within two seconds counts as a double tap.
  void StartPurchase(const config::InAppPurchaseBundle& bundle, const Origin& origin);

  // What the player is buying: many offers sell the same product. Empty for that itself.
  const std::string& GetPurchaseTitle() const { return purchaseTitle_; }

  // With the product's id, when its receipt goes to the server: before any verdict.
  Event<const std::string&> purchaseConsumed;

 private:
  void ListenToStore();
  void OnInventory(const StoreInventory& inventory);

  // ---- Up to the payment ----
  bool MayPurchase();
  FrameRoutine PayIfAccepted(VornServiceResult preCheck, std::string skuId);
  void OnPurchaseSucceeded(const StoreOrder& order);
  void OnPurchaseDeferred(const StoreOrder& order);
  void OnPurchaseFailed(int32_t errorCode, const std::string& message);
  const StoreOrder* FindOpenOrder() const;  // of what he is buying; null for none

  // ---- After it ----
  void Consume(const StoreOrder& order);
  void ConsumeAtHome(Session& session, const StoreOrder& order);
  static bool IsOfPlayer(const StoreOrder& order);
  FrameRoutine SendReceipt(StoreOrder order);

  commands::StoreType GetStoreType() const override { return commands::StoreType::GOOGLE_PLAY; }
  std::optional<LocalPrice> FindPrice(const std::string& skuId) const override;
  void OnConsume(const std::string& skuId) override;
  void FinishAtStore(const StorePurchase& purchase) override;
  void OnConsumeFinished(const commands::RespConsumePurchase& response) override;

  StorePlugin* store_ = nullptr;  // once it is initialised
  bool billingSupported_ = false;
  StorePrices prices_;
  DateTime lastStartPurchaseTime_ = kMinDateTime;
  bool hasStartedPurchase_ = false;
  std::string purchaseTitle_;
  std::string productBeingBought_;  // its id in the config
  PatientCurtain curtain_;          // from the start of a purchase until the store has answered
  std::map<std::string, StoreOrder> unanswered_;  // by order id; each new session sends them
  std::set<std::string> beingSent_;               // of them, by order id
  std::set<std::string> refused_;  // by order id; told once, for the player then restarts the game
  std::set<std::string> delayed_;  // by order id; told once, too
  std::vector<Subscription> subscriptions_;
};

}  // namespace vorn

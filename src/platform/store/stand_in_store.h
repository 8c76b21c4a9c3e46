// A stand-in for the store, which charges nothing. Its ledger, stand_ins/store.json, has each order
// as pending, paid or consumed before anybody hears of it. It signs with a key of its own, whose
// public half it leaves in gateway/store_keys for the gateway that shares the player's folder.
#pragma once

#include <functional>
#include <optional>

#include "platform/stand_in.h"
#include "platform/store/store_plugin.h"
#include "system/digest/signing_key.h"

namespace vorn {

class StandInStore : public StorePlugin, public StandIn {
 public:
  enum ErrorCode : int32_t { kBroken = 0, kCancelled = 1, kUnavailable = 4, kAlreadyOwned = 7 };
  enum class OrderState { Pending, Paid, Consumed };

  StandInStore() : StandIn("store.json") {}

  void Init(bool simulateAskToBuy) override;
  // By now what was pending is approved.
  void QueryInventory(std::vector<StoreProduct> products) override;
  void PurchaseProduct(const std::string& id, const std::string& developerPayload) override;
  bool IsUserCancellation(int32_t errorCode) const override { return errorCode == kCancelled; }
  void ConsumeProduct(const std::string& receipt) override;
  void RefreshReceipt() override { PublishKey(); }

  // Asks the player, and calls `answer` once. As it stands he declines.
  using OnAnswer = std::function<void(bool pays)>;
  std::function<void(const StoreProduct&, OnAnswer answer)> showSheet =
      [](const StoreProduct&, const OnAnswer& answer) { answer(false); };

  std::vector<StoreOrder> Orders(OrderState state) const;

  static std::string PriceText(int32_t usdCents);  // as the player's language writes it

 private:
  bool LoadOrMakeKey();
  bool PublishKey();
  void Pay(const StoreProduct& product, const std::string& developerPayload);
  void Refuse(ErrorCode code, const std::string& message);
  bool Enter(const StoreOrder& order, OrderState state);
  StoreOrder ReadOrder(const nlohmann::json& entry) const;

  std::vector<StoreProduct> products_;
  bool simulateAskToBuy_ = false;
  std::optional<SigningKey> key_;
};

}  // namespace vorn

// What the game uses of a store that takes real money. A product is named by its id in the config.
// Each request is answered by one of the events, on a later frame.
#pragma once

#include <cstdint>
#include <map>
#include <string>
#include <vector>

#include "foundation/collections/event.h"

namespace vorn {

struct StoreProduct {
  std::string id;
  std::string storeId;
  std::string name;  // the key of a text
  int32_t nominalUsdCents = 0;
};

struct SkuDetails {
  std::string price;  // as the store shows it
  std::string priceValue;
  std::string currencyCode;
};

std::string FormatUsd(int32_t cents);  // "$1,500.00", with the separators of the player's culture

// The store's record of a payment.
struct StoreOrder {
  std::string itemType;
  std::string orderId;
  std::string packageName;
  std::string sku;           // the store's id of the product
  int64_t purchaseTime = 0;  // [Unix ms]
  int32_t purchaseState = 0;
  std::string developerPayload;
  std::string token;
  std::string originalJson;  // what the signature vouches for
  std::string signature;
  std::string appstoreName;

  std::string Receipt() const;   // for the server; never for a log
  std::string Describe() const;  // the same without token, record and signature
};

struct StoreInventory {
  std::vector<StoreOrder> purchases;  // paid, and not consumed
  std::map<std::string, SkuDetails> details;
};

class StorePlugin {
 public:
  static StorePlugin* Find();  // null where there is no store

  virtual ~StorePlugin() = default;

  virtual void Init(bool simulateAskToBuy) = 0;
  Event<> billingSupported;
  Event<const std::string&> billingNotSupported;

  // Those that it sells from then on.
  virtual void QueryInventory(std::vector<StoreProduct> products) = 0;
  Event<const StoreInventory&> queryInventorySucceeded;
  Event<const std::string&> queryInventoryFailed;

  virtual void PurchaseProduct(const std::string& id, const std::string& developerPayload) = 0;
  Event<const StoreOrder&> purchaseSucceeded;
  Event<const StoreOrder&> purchaseDeferred;  // it waits for somebody's approval
  Event<int32_t, const std::string&> purchaseFailed;
  virtual bool IsUserCancellation(int32_t errorCode) const = 0;

  // Until then the inventory lists the purchase, and its product isn't sold again.
  virtual void ConsumeProduct(const std::string& receipt) = 0;
  Event<const StoreOrder&> consumeSucceeded;
  Event<const std::string&> consumeFailed;

  virtual void RefreshReceipt() = 0;  // when the server can't make sense of one; has no answer
};

}  // namespace vorn

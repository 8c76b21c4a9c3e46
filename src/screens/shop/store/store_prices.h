// The config's products as the store sells them, and what it asks for each.
#pragma once

#include <map>
#include <string>
#include <vector>

#include "platform/store/store_plugin.h"
#include "records/forward.h"

namespace vorn {

// Those that are sold in this store.
std::vector<StoreProduct> GetStoreProducts();

// By the config's id, or else by the store's.
const config::InAppPurchaseSku* FindProduct(const std::string& id);

class StorePrices {
 public:
  void Update(const StoreInventory& inventory);

  // Null until the store has told it.
  const SkuDetails* Find(const std::string& skuId) const;
  // The config's own price stands in.
  std::string GetPriceStr(const config::InAppPurchaseSku& sku) const;

  std::string KnownIds() const;  // for the log

 private:
  std::map<std::string, SkuDetails> prices_;  // by the config's id
};

}  // namespace vorn

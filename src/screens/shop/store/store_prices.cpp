/*
 * Links the config's products with their ids and prices in the store. GetStoreProducts yields what
 * to ask the store about, Update keeps the details that come back, and Find and GetPriceStr read
 * them. Prices are kept by the config's id throughout.
 */
#include "screens/shop/store/store_prices.h"

#include "config/environment/environment_values.h"
#include "config/game_data.h"
#include "foundation/collections/lists.h"
#include "foundation/logging/logger.h"
#include "session/session.h"

namespace vorn {

std::vector<StoreProduct> GetStoreProducts() {
  std::vector<StoreProduct> products;
  for (const config::InAppPurchaseSku& sku : Data().inAppPurchaseSkus) {
    // A product whose store id resolves to nothing in this environment isn't sold here and is left
    // out.
    const std::string storeId = Resolve(sku.googlePlaySku, "");
    if (!storeId.empty()) products.push_back({sku.id, storeId, sku.name, sku.nominalUsdCentsValue});
  }
  return products;
}

const config::InAppPurchaseSku* FindProduct(const std::string& id) {
  // The config's id is tried first, so it wins if a store id happens to be the same.
  if (const auto* sku = Data().GetInAppPurchaseSkuById(id)) return sku;
  // Without the check for an empty id, the first product that isn't sold here would match it.
  return Find(Data().inAppPurchaseSkus,
              [&](const auto& sku) { return !id.empty() && Resolve(sku.googlePlaySku, "") == id; });
}

void StorePrices::Update(const StoreInventory& inventory) {
  for (const config::InAppPurchaseSku& sku : Data().inAppPurchaseSkus) {
    if (const auto found = inventory.details.find(sku.id); found != inventory.details.end()) {
      Logger::InfoCh(LogChannels::IAP, "SKU", sku.id, "price=", found->second.price);
      // Products that the answer leaves out keep the price from an earlier one.
      prices_[sku.id] = found->second;
    } else {
      Logger::WarnCh(LogChannels::IAP, "SKU", sku.id, "has NO details");
    }
  }
}

const SkuDetails* StorePrices::Find(const std::string& skuId) const {
  // The pointer leads into the map. Update overwrites entries and removes none, so it stays valid
  // but may show a newer price later.
  const auto found = prices_.find(skuId);
  return found == prices_.end() ? nullptr : &found->second;
}

std::string StorePrices::GetPriceStr(const config::InAppPurchaseSku& sku) const {
  const SkuDetails* details = Find(sku.id);
  // An empty price text counts as none, and the nominal price in US cents is shown instead.
  return details && !details->price.empty() ? details->price : FormatUsd(sku.nominalUsdCentsValue);
}

std::string StorePrices::KnownIds() const {
  std::string known;
  // Each id comes with a space before it, so the text can be joined directly to a word.
  for (const auto& [id, details] : prices_) known += " " + id;
  return known;
}

}  // namespace vorn

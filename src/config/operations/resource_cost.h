// What resources cost in premium currency, alone and in the bundles of the shop.
#pragma once

#include <cstdint>

#include "records/config/meta.h"

namespace vorn {

class GameData;

// At least 1, also for what is not for sale; that is logged.
int32_t GetCostToBuyResource(const GameData& data, config::ResourceType type, int32_t amount);

// What the player gets. `storageCap` is how much of the bundle's type the player can store, -1
// without a limit; then a bundle that fills a part of the storage holds nothing.
config::Resource GetPurchaseResource(const config::ResourceBundle& bundle, int32_t storageCap);

// What the player pays.
config::Resource GetSpendResource(const GameData& data, const config::ResourceBundle& bundle,
                                  int32_t storageCap);

}  // namespace vorn

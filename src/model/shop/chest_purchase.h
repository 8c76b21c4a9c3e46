// What buying a chest, for himself or as a gift, does to the user. What is in it the server decides
// and sends as rewards.
#pragma once

#include <cstdint>
#include <string>

#include "records/config/meta.h"

namespace vorn {

class UserProfile;

// A chest on the terms on which the shop offers it.
struct ChestPurchase {
  const config::ShopChestItem& chest;
  config::Resource cost = chest.cost ? *chest.cost : config::Resource();
  std::string itemId = {};              // of a scheduled entry of the shop
  std::string timeLimitedChestId = {};  // of a sale in the live config
};

void BuyChest(UserProfile& user, const ChestPurchase& purchase, int64_t nowMs);
void GiftChest(UserProfile& user, const ChestPurchase& purchase);

}  // namespace vorn

/*
 * Charges the user for a chest and reports the spending, under a different event for a gift than
 * for a purchase. Nothing here adds the chest to the player.
 */
#include "model/shop/chest_purchase.h"

#include "model/context/analytics.h"
#include "model/offers/user_scheduled_items.h"
#include "model/profile/user_profile.h"

namespace vorn {
namespace {

void PayForChest(UserProfile& user, const ChestPurchase& purchase, const std::string& event) {
  user.resources.Spend(purchase.cost);
  TrackSpend(
      user.Context(), event, purchase.cost,
      {{"ig_item", purchase.chest.id}, {"ig_item_quantity", "1"}, {"ig_item_group", "chest"}});
}

}  // namespace

void BuyChest(UserProfile& user, const ChestPurchase& purchase, int64_t nowMs) {
  // Only a purchase marks the scheduled entry; a gift leaves the schedule untouched.
  if (!purchase.itemId.empty()) user.ScheduledItems().PurchaseItem(purchase.itemId, nowMs);
  PayForChest(user, purchase, "ig.buy");
}

void GiftChest(UserProfile& user, const ChestPurchase& purchase) {
  PayForChest(user, purchase, "ig.gift");
}

}  // namespace vorn

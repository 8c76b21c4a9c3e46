/*
 * Records in the profile when the user last took an item, and works out from that and the item's
 * cooldown when he can have it again. PurchaseItem writes the claims that the other methods read.
 */
#include "model/offers/user_scheduled_items.h"

#include <chrono>

#include "foundation/collections/lists.h"
#include "model/context/model_context.h"
#include "model/profile/player_profile.h"
#include "records/config/meta.h"

namespace vorn {

// There is one claim for each item id: a repeated purchase overwrites its time, so no history is
// kept.
void UserScheduledItems::PurchaseItem(const std::string& itemId, int64_t purchaseTime) {
  auto& claimedItems = Profile().profileExtra.claimedItems;
  auto* claim = Find(claimedItems, [&itemId](const auto& known) { return known.itemId == itemId; });
  if (!claim) {
    claim = &claimedItems.emplace_back();
    claim->itemId = itemId;
  }
  claim->lastClaimTime = purchaseTime;
  Context().events.remindersChanged.Raise();
}

std::optional<int64_t> UserScheduledItems::GetLastPurchaseTimeForItem(
    std::string_view itemId) const {
  const auto* claim = Find(Profile().profileExtra.claimedItems,
                           [itemId](const auto& known) { return known.itemId == itemId; });
  return claim ? std::optional(claim->lastClaimTime) : std::nullopt;
}

DateTime UserScheduledItems::GetNextAvailableTime(const config::ShopCategoryItem& item) const {
  const std::optional<int64_t> lastTime = GetLastPurchaseTimeForItem(item.itemId);
  if (!lastTime) return Context().Now();
  // Taken at 10:00 with a cooldown of 4 hours, it is ready from 14:00 on, that moment included.
  return UnixMsToDateTime(*lastTime) + std::chrono::hours(item.scheduledCoolDownInHours);
}

bool UserScheduledItems::IsItemReady(const config::ShopCategoryItem& item) const {
  const DateTime now = Context().Now();
  // An item never taken is ready without comparing times, as GetNextAvailableTime reads the clock
  // again and could come out later than now.
  return !GetLastPurchaseTimeForItem(item.itemId) || GetNextAvailableTime(item) <= now;
}

}  // namespace vorn

// The shop items that can be had again only after a while, such as a free crystal, and when the
// user last took them.
#pragma once

#include <cstdint>
#include <map>
#include <optional>
#include <string>
#include <string_view>

#include "foundation/time/date_time.h"
#include "model/profile/player_component.h"

namespace vorn {

class UserScheduledItems : public PlayerComponent {
 public:
  using PlayerComponent::PlayerComponent;

  void PurchaseItem(const std::string& itemId, int64_t purchaseTime);  // [Unix ms]

  std::optional<int64_t> GetLastPurchaseTimeForItem(std::string_view itemId) const;  // [Unix ms]

  // For an item that was never bought, now.
  DateTime GetNextAvailableTime(const config::ShopCategoryItem& item) const;
  bool IsItemReady(const config::ShopCategoryItem& item) const;
};

}  // namespace vorn

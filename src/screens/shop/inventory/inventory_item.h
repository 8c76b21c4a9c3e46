// An entry of the inventory: an amount of a resource that the player has stashed, or a boost that
// he owns. It is a copy, so it outlasts the use of what it stands for.
#pragma once

#include <cstdint>
#include <vector>

#include "records/box.h"
#include "records/config/reward.h"

namespace vorn {

struct InventoryItem {
  // Null for a boost, which is only listed here and used in battle.
  const config::Resource* Currency() const;

  // Adds one such amount to the user's stores. If some of it would be lost he is asked first.
  void Use() const;

  veskel::Box<config::BaseReward> reward;  // none: it stands in an empty section
  int32_t count = 0;
};

// The user's. Chests have a screen of their own.
std::vector<InventoryItem> GetStashedCurrencies();
std::vector<InventoryItem> GetOwnedBoostItems();

}  // namespace vorn

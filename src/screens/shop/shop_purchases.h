// What follows a tap on an offer of the shop: the remedy for what the player lacks, his
// confirmation, and the command. None of it needs the cell that was tapped.
#pragma once

#include <optional>

#include "model/shop/chest_purchase.h"

namespace vorn {

class BaseDialog;

// `topDialog` is closed when the purchase takes the player out of the shop. A building is not paid
// for here: he gets it to place, and pays when he confirms. What is offered for a while has a
// dialog of its own. `faction` is whose players the shop shows its crystals to; null: the user's.
void HandlePurchase(BaseDialog& topDialog, const config::ShopCategoryItem& item,
                    const config::FactionConfig* faction = nullptr);

// The chest that the item sells, at the price that is charged; none for other items.
std::optional<ChestPurchase> GetChestPurchase(const config::ShopCategoryItem& item);

bool IsInCooldown(const config::ShopCategoryItem& item);

}  // namespace vorn

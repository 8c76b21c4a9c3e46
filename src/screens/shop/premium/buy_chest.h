// Buying a chest, wherever it is offered: what the player lacks, his confirmation, and the command.
#pragma once

#include <functional>
#include <string>

#include "model/shop/chest_purchase.h"

namespace vorn {

// `pay` is called if he has what it takes and, unless `confirms` is off, agrees to a high price.
void AskToPay(const ChestPurchase& purchase, std::function<void()> pay, bool confirms = true);
// For himself.
void BuyOfferedChest(const ChestPurchase& purchase, std::function<void()> onBought = {});

// The server has declined the purchase, or the gift.
void TellOfDeclinedChest(const ChestPurchase& purchase);

// For analytics: the button of the offer with that id was tapped.
void TrackShopButton(const std::string& id);

}  // namespace vorn

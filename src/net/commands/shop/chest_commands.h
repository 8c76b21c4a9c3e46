// The player buys a chest, gives one to a member of his alliance, or opens one of his inventory.
// The first two hold the curtain until they end; what is in a chest comes as notifications.
#pragma once

#include <optional>
#include <string>

#include "net/client/service_command.h"

namespace vorn {

class OnlineState;
struct ChestPurchase;

// Both send nothing for a price without a type of resource. A reply without its `buyChest` or
// `giftChest` says that the server has declined, and the player gets the price back.
namespace BuyChestCommand {
std::optional<VornServiceResult> Request(OnlineState& online, const ChestPurchase& purchase);
}
namespace GiftChestCommand {
std::optional<VornServiceResult> Request(OnlineState& online, const ChestPurchase& purchase,
                                         const std::string& recipientClide,
                                         const std::string& message);
}

namespace ConsumeChestCommand {
VornServiceResult CreateAndExecute(OnlineState& online,
                                   const veskel::Box<config::BaseReward>& chest,
                                   bool withTransition);
}

}  // namespace vorn

// The player buys a chest, gives one to a member of his alliance, or opens one of his inventory.
// The first two hold the curtain until they end; what is in a chest comes as notifications.
#pragma once

#include <optional>
#include <string>

#include "net/client/service_command.h"

namespace vorn {

class OnlineState;
struct ChestPurchase;

// Both send nothing for a price without a type of resource. Who is refused gets the price back. One
// who was sold a chest without a `buyChest` in the reply has had no luck.
namespace BuyChestCommand {
std::optional<VornServiceResult> Request(OnlineState& online, const ChestPurchase& purchase);
}
namespace GiftChestCommand {
std::optional<VornServiceResult> Request(OnlineState& online, const ChestPurchase& purchase,
                                         const std::string& recipientClide,
                                         const std::string& message);
}

// Who is refused has the chest in his inventory again.
namespace ConsumeChestCommand {
VornServiceResult CreateAndExecute(OnlineState& online,
                                   const veskel::Box<config::BaseReward>& chest,
                                   bool withTransition);
}

}  // namespace vorn

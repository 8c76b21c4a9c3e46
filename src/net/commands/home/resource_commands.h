// Resources that come into the player's stock at home: from his buildings, with time, or bought.
#pragma once

#include <string>

#include "records/forward.h"

namespace vorn {

class OnlineState;
class ResourceHarvestEntity;

namespace HarvestResourceCommand {
void CreateAndEnqueue(OnlineState& online, const ResourceHarvestEntity& producer);
}

namespace HarvestStonesCommand {
// For every fixed step: it sends nothing until a battle stone has grown.
void TryCreateAndEnqueue(OnlineState& online);
}  // namespace HarvestStonesCommand

namespace BuyResourceCommand {
// The two ids are for the analytics, and may be empty.
void CreateAndEnqueue(OnlineState& online, const config::Resource& bought,
                      const config::Resource& spent, const std::string& transactionId = {},
                      const std::string& itemId = {});
}  // namespace BuyResourceCommand

}  // namespace vorn

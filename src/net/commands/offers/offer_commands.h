// The offers that are the player's own: where he stands in the timelines, the bundle that the
// server recommends, and the free refill of stones.
#pragma once

#include <vector>

#include "records/forward.h"

namespace vorn {

class OnlineState;

// It waits until the loading curtain is gone.
namespace SetInAppPurchaseTimelinesCommand {
void CreateAndEnqueue(OnlineState& online, const std::vector<model::TimelineStatusTO>& timers);
}

namespace RequestMachineLearnedBundleCommand {
void Enqueue(OnlineState& online);
}

namespace FreeTopupCommand {
void CreateAndEnqueue(OnlineState& online);
}

}  // namespace vorn

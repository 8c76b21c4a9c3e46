// Gives the loads that the player's state and commands ask for to the ResourceLoader.
#pragma once

#include "foundation/collections/event.h"

namespace vorn {

class OnlineState;

// Once for each session, which keeps the result.
[[nodiscard]] Subscription ConnectLoads(OnlineState& online);

}  // namespace vorn

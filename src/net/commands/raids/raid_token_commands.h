// How the player comes by raid tokens: some at the start of a raid, more as time goes by.
#pragma once

#include <cstdint>
#include <string>

namespace vorn {

class OnlineState;

// For each fixed step; nothing unless some are due.
namespace HarvestRaidTokensCommand {
void TryCreateAndEnqueue(OnlineState& online);
}

// UserEventPoints::StartNewRaidEvent knows when it is time for this.
namespace StartNewRaidEventCommand {
void CreateAndEnqueue(OnlineState& online, const std::string& eventId, int32_t seededTokens);
}

}  // namespace vorn

// The bases of a raid from outside: who may attack one next, and how they stand. Each of these asks
// nothing, and gives no result, unless a raid runs and the user is in an alliance.
#pragma once

#include <optional>
#include <string>

#include "net/client/service_command.h"

namespace vorn {

class OnlineState;

// One member at a time attacks a base. The reply's `lockRaidBase` says whether it is the user's
// turn, and until when; OnlineState::raids follows it.
namespace AllianceRaidBaseLockCommand {
std::optional<VornServiceResult> Enqueue(OnlineState& online, std::string eventId,
                                         std::string baseId);
}

// For a player who thinks better of it.
namespace AllianceRaidBaseUnlockCommand {
void Enqueue(OnlineState& online, std::string eventId, std::string baseId);
}

// Into UserEventPoints. A second request within a second is dropped.
namespace AllianceRaidBaseStatsCommand {
void Enqueue(OnlineState& online, const std::string& eventId);
}

// Who did how much damage to a base: the reply's `raidBaseDamageContributionLeaderboard`.
namespace AllianceRaidBaseContributionLeaderboardCommand {
std::optional<VornServiceResult> Enqueue(OnlineState& online, const std::string& eventId,
                                         const std::string& baseId);
}

}  // namespace vorn

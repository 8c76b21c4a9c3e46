// Asks the server for leaderboards. None of these changes the player: the sender reads the reply,
// whose body may be missing.
#pragma once

#include <cstdint>
#include <string>

#include "net/client/service_command.h"

namespace vorn {

class OnlineState;

struct LeaderboardPage {
  int32_t offset = 0;  // of its first row, from 0
  int32_t count = 20;  // below 1: as many as the server likes
};

// The reply's `leaderboard`: of players or of alliances, by the type.
namespace GetLeaderboardCommand {
VornServiceResult Request(OnlineState& online, config::LeaderboardType type,
                          LeaderboardPage page = {});
}

// The reply's `leaderboardDashboard`: the top of every board.
namespace GetLeaderboardDashboardCommand {
VornServiceResult Request(OnlineState& online);
}

// The reply's `contributionLeaderboard`: what each member has scored for the alliance.
namespace GetPointsEventContributionLeaderboard {
VornServiceResult Request(OnlineState& online, const std::string& allianceId,
                          const std::string& eventId);
}

// The reply's `alliancePointsEventLeaderboard`: the alliances in their tiers and, with
// `myPosition`, where the user's stands.
namespace GetPointsEventTierLeaderboard {
VornServiceResult Request(OnlineState& online, const std::string& eventId, LeaderboardPage page,
                          bool myPosition);
}

}  // namespace vorn

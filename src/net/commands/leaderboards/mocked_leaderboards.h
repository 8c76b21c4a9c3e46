// Made-up leaderboards, for play without a server. A board has 99 rows; a page that reaches beyond
// them has none.
#pragma once

#include <cstdint>

#include "net/commands/leaderboards/leaderboard_commands.h"
#include "records/net/contest.h"

namespace vorn {

class ModelContext;

model::LeaderboardDataTO CreateMockedData(const ModelContext& context, config::LeaderboardType type,
                                          LeaderboardPage page);
model::LeaderboardDataTO CreateMockedAllianceData(const ModelContext& context,
                                                  config::LeaderboardType type,
                                                  LeaderboardPage page);
commands::RespAlliancePointsEventLeaderboard CreateMockedTiers(const ModelContext& context,
                                                               int32_t offset);

}  // namespace vorn

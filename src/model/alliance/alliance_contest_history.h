// The wars and league seasons that an alliance has behind it; none until the server was asked.
#pragma once

#include <vector>

#include "records/forward.h"
#include "records/net/contest.h"

namespace vorn {

struct AllianceContestHistory {
  void PopulateFromTo(const commands::RespGetRecentAllianceWars& reply);

  std::vector<model::ContestTO> recentWarContests;
  std::vector<model::ContestTO> recentLeagues;
};

}  // namespace vorn

#include "model/alliance/alliance_contest_history.h"

#include "records/net/social_ops.h"

namespace vorn {

void AllianceContestHistory::PopulateFromTo(const commands::RespGetRecentAllianceWars& reply) {
  recentWarContests = reply.pastAllianceWarContests;
  recentLeagues = reply.pastKingdomLeagueContests;
}

}  // namespace vorn

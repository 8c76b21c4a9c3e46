/*
 * Picks the rewards whose range of ranks holds a given rank; both ends count, empty entries are
 * skipped, and ranges may overlap, so one rank can earn several.
 */
#include "model/contests/reward_buckets.h"

namespace vorn {

bool IsEarnedAtRank(const config::BaseReward& reward, int64_t rank) {
  return reward.minRank <= rank && rank <= reward.maxRank;
}

std::vector<const config::BaseReward*> GetRewardsForRank(const RankedRewards& rewards,
                                                         int64_t rank) {
  std::vector<const config::BaseReward*> earned;
  for (const auto& reward : rewards) {
    if (reward && IsEarnedAtRank(*reward, rank)) earned.push_back(reward.get());
  }
  return earned;
}

}  // namespace vorn

#include "model/contests/reward_buckets.h"

namespace vorn {

std::vector<const config::BaseReward*> GetRewardsForRank(const RankedRewards& rewards,
                                                         int64_t rank) {
  std::vector<const config::BaseReward*> earned;
  for (const auto& reward : rewards) {
    if (reward && reward->minRank <= rank && rank <= reward->maxRank) {
      earned.push_back(reward.get());
    }
  }
  return earned;
}

}  // namespace vorn

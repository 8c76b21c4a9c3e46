// Standings in sections: places that follow one another and earn the same prizes form a bucket.
#pragma once

#include <cstdint>
#include <utility>
#include <vector>

#include "records/box.h"
#include "records/config/reward.h"

namespace vorn {

using RankedRewards = std::vector<veskel::Box<config::BaseReward>>;

// Whether the reward's range of ranks holds this one. Ranks count from 1.
bool IsEarnedAtRank(const config::BaseReward& reward, int64_t rank);
// All such rewards, in their order.
std::vector<const config::BaseReward*> GetRewardsForRank(const RankedRewards& rewards,
                                                         int64_t rank);

template <class T>
struct RewardBucket {
  int32_t minRank = 0;  // the place of the first item, from 0
  int32_t maxRank = 0;  // and of the last
  std::vector<const config::BaseReward*> rewards;
  std::vector<T> items;  // copies: the standings change while the buckets are shown
};

template <class T>
std::vector<RewardBucket<T>> GenerateRewardBucket(const std::vector<T>& sortedItems,
                                                  const RankedRewards& rewards) {
  std::vector<RewardBucket<T>> buckets;
  int32_t position = 0;
  for (const T& item : sortedItems) {
    auto earned = GetRewardsForRank(rewards, position + 1);
    if (buckets.empty() || buckets.back().rewards != earned) {
      buckets.push_back({position, position, std::move(earned), {}});
    }
    buckets.back().maxRank = position++;
    buckets.back().items.push_back(item);
  }
  return buckets;
}

}  // namespace vorn

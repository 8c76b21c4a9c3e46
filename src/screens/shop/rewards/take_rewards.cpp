/*
 * Walks the groups of a collection and enqueues a claim or stash command for each reward that is
 * not marked as claimed.
 */
#include "screens/shop/rewards/take_rewards.h"

#include "net/commands/rewards/reward_commands.h"
#include "session/session.h"

namespace vorn {

void TakeRewards(const RewardDialogCollection::RewardCount& group, RewardClaimMode mode) {
  for (const GrantedReward& reward : group.rewards) {
    if (reward->claimed) continue;
    // The two modes exclude each other, so a reward gets one command at most.
    if (mode == RewardClaimMode::Claim) ClaimRewardCommand::CreateAndEnqueue(Online(), *reward);
    if (mode == RewardClaimMode::Stash) StashRewardCommand::CreateAndEnqueue(Online(), *reward);
  }
}

void TakeRewards(const RewardDialogCollection& collection) {
  for (const auto& group : collection.Counts()) TakeRewards(group, group.claimMode);
}

}  // namespace vorn

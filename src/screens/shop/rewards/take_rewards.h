// Sends the commands by which the player takes rewards that he has been shown. Those that he has
// taken before, here or elsewhere, are passed over.
#pragma once

#include "model/rewards/reward_dialog_collection.h"

namespace vorn {

// Claim and Stash do what they say; any other mode does nothing.
void TakeRewards(const RewardDialogCollection::RewardCount& group, RewardClaimMode mode);
void TakeRewards(const RewardDialogCollection& collection);  // each group by its own mode

}  // namespace vorn

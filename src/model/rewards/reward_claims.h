// What it does to the user when he takes a reward: at once, into the inventory, or out of it.
#pragma once

#include <cstdint>
#include <optional>
#include <string_view>
#include <vector>

#include "model/rewards/reward_results.h"
#include "records/box.h"
#include "records/forward.h"

namespace vorn {

class UserProfile;

// Both mark the reward as claimed, unless nothing came of it: what the config lacks just now stays
// open. `duplicateTroopId` names the troop that it stands in for because the user had it already.
RewardResults ClaimReward(UserProfile& user, commands::RewardTO& reward, int64_t nowMs,
                          std::string_view duplicateTroopId = {});
void StashReward(UserProfile& user, commands::RewardTO& reward);

// Uses one item of the inventory; nothing when there is none. A chest is only taken out: the server
// opens it.
std::optional<RewardResults> ConsumeInventory(UserProfile& user,
                                              const veskel::Box<config::BaseReward>& reward);

// The server hasn't opened it.
void PutBackChest(UserProfile& user, veskel::Box<config::BaseReward> chest);

// What he gets in the place of a troop that he has already; nothing for any other reward.
std::vector<veskel::Box<config::BaseReward>> GetRewardsForDuplicate(
    const UserProfile& user, const config::BaseReward& reward);

bool HasClaimedTutorialGift(const UserProfile& user, const config::TutorialGift& gift);
// Its chests go into the inventory. A gift is given only once.
void ClaimTutorialGift(UserProfile& user, const config::TutorialGift& gift);

}  // namespace vorn

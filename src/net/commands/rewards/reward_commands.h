// The player takes a reward: one from the server, at once or into his inventory; one out of the
// inventory; that of a quest; a gift of the tutorial.
#pragma once

#include <functional>
#include <string_view>

#include "net/client/service_command.h"

namespace vorn {

class OnlineState;

// These two mark `reward` as claimed.
namespace ClaimRewardCommand {
void CreateAndEnqueue(OnlineState& online, commands::RewardTO& reward,
                      std::string_view duplicateTroopId = {});
// `onResponse` hears of the reply before the rewards that stand in for duplicates arrive, or gets
// an empty one if there won't be any.
VornServiceResult Request(OnlineState& online, commands::RewardTO& reward,
                          std::function<void(const VornServiceResp&)> onResponse);
}  // namespace ClaimRewardCommand
namespace StashRewardCommand {
void CreateAndEnqueue(OnlineState& online, commands::RewardTO& reward);
}

namespace ConsumeInventoryCommand {
void CreateAndEnqueue(OnlineState& online, const veskel::Box<config::BaseReward>& reward);
}

namespace CompleteQuestCommand {
void CreateAndEnqueue(OnlineState& online, const config::QuestTemplate& quest);
}

// Nothing is queued for one that he has had.
namespace ClaimTutorialGiftCommand {
void CreateAndEnqueue(OnlineState& online, const config::TutorialGift& gift);
}

}  // namespace vorn

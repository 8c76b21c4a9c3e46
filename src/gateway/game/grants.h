// The rewards that the server gives. Each waits in the account, and is told to the client as a
// notification, until he claims or stashes it.
#pragma once

#include <cstdint>
#include <span>
#include <string_view>
#include <vector>

#include "records/config/reward.h"
#include "records/net/notification.h"

namespace vorn {

class ServedPlayer;

using RewardList = std::span<const veskel::Box<config::BaseReward>>;
using Granted = std::vector<commands::NotificationTO>;

struct RewardSource {
  config::RewardSourceType type = config::RewardSourceType::UnknownRewardSourceType;
  std::string_view id;
  int64_t earnedTime = 0;  // 0: now
};

// All give the notifications that they have made.
Granted Grant(ServedPlayer& player, RewardList rewards, RewardSource source);
Granted GrantChest(ServedPlayer& player, const config::ClientChestTemplate& chest,
                   RewardSource source);

// Grants what one such chest holds, by its drop table. Throws for a chest without one.
Granted OpenChest(ServedPlayer& player, std::string_view chestId);

// The player has that troop, and the config lacks just now some of what is given in such a case.
bool LacksRewardForDuplicate(ServedPlayer& player, const config::BaseReward& reward);

// What the config gives in the place of a troop that the player has; nothing for any other.
Granted GrantInPlaceOfDuplicate(ServedPlayer& player, const config::BaseReward& reward);

}  // namespace vorn

// In mocked play the device grants what a server would: what is in a chest, and cores with ids.
#pragma once

#include <cstdint>

#include "foundation/collections/event.h"
#include "model/rewards/user_records.h"

namespace vorn {

class UserProfile;

// What is in them is the player's at once, so that it is kept together with what he paid.
void OpenMockedChests(UserProfile& user, int32_t count = 1, const RewardOrigin& origin = {});

// For the rewards of quests, levels and the like that can't be applied as they are.
Subscription GrantWhatIsLeftOut(UserProfile& user);

}  // namespace vorn

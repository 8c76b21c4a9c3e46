// In mocked play the device grants what a server would: what is in a chest, and cores with ids.
#pragma once

#include "foundation/collections/event.h"
#include "records/config/reward.h"

namespace vorn {

class UserProfile;

// What every chest holds.
config::CurrencyReward MakeMockedChestContents();

// For the rewards of quests, levels and the like that can't be applied as they are.
Subscription GrantWhatIsLeftOut(UserProfile& user);

}  // namespace vorn

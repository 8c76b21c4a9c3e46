// What the player pays in order to fight.
#pragma once

#include <string_view>

#include "records/config/enums.h"
#include "records/forward.h"

namespace vorn {

class GameData;
class UserProfile;

// False in a game whose battles are free.
bool AreBattleStonesOn(const GameData& data);

// A battle begins: takes its cost, which may be null, and counts it in the player's stats.
void ApplyBattlePayment(UserProfile& user, config::BattleType type, const config::Resource* cost);

// The troop is back from its last battle at once. The price may be null.
void ApplySkipReturnTime(UserProfile& user, std::string_view troopId, const config::Resource* paid);

}  // namespace vorn

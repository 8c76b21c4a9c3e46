// Puts troops into the order that the player has chosen.
#pragma once

#include <string>

#include "config/settings/troop_sort_type.h"
#include "model/army/troops/troop_roster.h"

namespace vorn {

class PlayerProfile;

std::string GetTran(TroopSortType sortType);

// The selected troop, if there is one, comes first.
TroopList SortTroops(const PlayerProfile& player, TroopList troops, TroopSortType sortType,
                     const config::TroopTemplate* selectedTroop);

}  // namespace vorn

// The orders in which the player can have troops listed.
#pragma once

#include <cstdint>
#include <string>

#include "model/army/troops/troop_roster.h"

namespace vorn {

class PlayerProfile;

enum class TroopSortType : uint8_t { Power, StarRating, Name_Alphabetical, Class_Alphabetical };

std::string GetTran(TroopSortType sortType);

// The selected troop, if there is one, comes first.
TroopList SortTroops(const PlayerProfile& player, TroopList troops, TroopSortType sortType,
                     const config::TroopTemplate* selectedTroop);

}  // namespace vorn

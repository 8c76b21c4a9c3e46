// Puts troops of level 1 into the world that is shown.
#pragma once

#include <string_view>

#include "records/forward.h"

namespace vorn {

class WorldView;

// Null for an identity without a line.
const config::TroopUpgradePath* FirstLineOf(const config::TroopIdentityTemplate& identity);

// Of level 1, and no minion. Null for a config without any.
const config::TroopTemplate* FirstTroop();

void SpawnTroop(WorldView& view, std::string_view lineId);  // in the middle of the screen
void SpawnAllTroops(WorldView& view);  // one of each identity but the minions, anywhere

}  // namespace vorn

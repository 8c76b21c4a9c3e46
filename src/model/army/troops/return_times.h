// The rest of troops after a battle. Without return times in the config every troop is rested.
#pragma once

#include <string>

#include "foundation/time/date_time.h"
#include "records/forward.h"

namespace vorn {

class GameData;
class PlayerTroops;

bool IsReturnTimeEnabled(const GameData& data);

// Negative once the rest is over.
TimeSpan TimeRemainingForTroop(const PlayerTroops& troops,
                               const config::TroopUpgradePath* upgradePath);
bool CanTroopBeUsed(const PlayerTroops& troops, const config::TroopUpgradePath* upgradePath);
DateTime EndTimeForTroop(const PlayerTroops& troops, const config::TroopTemplate& troop);

// Why the troop can't be chosen: "Vanguard needs to rest for 5m 3s".
std::string GetTroopUnavailableReasonString(const PlayerTroops& troops,
                                            const config::TroopUpgradePath* upgradePath);

// Of the troops that could fight otherwise. Never before now.
DateTime GetTimeWhenAllTroopsAreAvailable(const PlayerTroops& troops);

}  // namespace vorn

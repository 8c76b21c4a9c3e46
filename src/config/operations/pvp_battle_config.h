// Which settings hold for an attack on another player. They depend on the attacker's castle level
// and on the battle stage, which is the number of victories in a row.
#pragma once

#include <cstdint>

#include "records/forward.h"

namespace vorn {

class GameData;

// The settings of the highest castle level reached, and among them of the highest stage; null when
// there are none so low.
const config::PVPBattleConfig* FindPvpBattleConfig(const GameData& data, int32_t castleLevel,
                                                   int32_t battleStage);

// Those of the next stage or, when they have no chest, of the first stage after it that has one;
// null when there is none. No screen tells it yet.
const config::PVPBattleConfig* FindNextPvpBattleConfigWithChest(const GameData& data,
                                                                int32_t castleLevel,
                                                                int32_t currentStage);

// The first streak at which a lost attack is still rewarded with honour, or which has no settings.
// No screen tells it yet.
int32_t GetStreakWhereHonourAwarded(const GameData& data, int32_t castleLevel);

}  // namespace vorn

// Battles as they are kept for logs and replays.
#pragma once

#include <vector>

#include "records/forward.h"
#include "records/net/battle_ops.h"

namespace vorn {

class GameData;

// With the defender's side as it was; the oldest makes room for it. It is fought again, and counts
// as validated if that comes out the same; else the difference is logged. One that is larger than
// any battle can be isn't kept, since it would burden whoever watches it.
void KeepBattle(const GameData& data, std::vector<commands::RespReplay>& battles,
                model::BattleResultTO result, const commands::PlayerToAttackTO& attack,
                int32_t attackersCastleLevel);

}  // namespace vorn

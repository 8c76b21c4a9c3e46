// Battles as they are kept for logs and replays.
#pragma once

#include <vector>

#include "records/forward.h"
#include "records/net/battle_ops.h"

namespace vorn {

class GameData;

// With the defender's side as it was. It is fought again, and counts as validated if that comes out
// the same; else the difference is logged.
commands::RespReplay MakeBattleRecord(const GameData& data, model::BattleResultTO result,
                                      const model::PlayerTO& defender,
                                      int32_t attackersCastleLevel);

// The oldest makes room for it.
void KeepBattle(std::vector<commands::RespReplay>& battles, commands::RespReplay battle);

}  // namespace vorn

// The rules in which one kind of battle differs from another. They follow from what a battle's
// result keeps, and everybody asks the same record: so the battle, its replay, its resumption and
// its validation come out alike. A world in which nobody fights has them too, for its base.
#pragma once

#include <cstdint>
#include <optional>

#include "records/forward.h"

namespace vorn {

class GameData;

struct BattleRules {
  // ---- The base ----
  bool canHaveUpgradingState = true;  // otherwise work on a building that stands doesn't show
  // When the base was taken from its player: the charges that had run out by then are gone. A
  // level's never run out, and are at 0. Without a snapshot they go by the clock. [Unix ms]
  std::optional<int64_t> snapshotTimestamp;
  bool takesOutpostTroopsFromLayout = false;  // rather than from the defender's profile
  bool hasStrongholdDamage = true;            // falling defences hurt the castle
  bool countsHealth = false;  // as destruction, rather than the mana of what has fallen

  // ---- The attacker ----
  const config::LeagueLevelConfig* league = nullptr;  // whose bonuses count for both sides
  // By which his boost is stronger; 0: that of the user as he is. Only a server records it.
  int32_t castleLevel = 0;

  friend bool operator==(const BattleRules&, const BattleRules&) = default;
};

BattleRules GetBattleRules(const GameData& data, const model::BattleResultTO& battle);

}  // namespace vorn

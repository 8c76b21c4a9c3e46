/*
 * Picks rows from the table of PvP settings by castle level and battle stage. Each search goes
 * through the whole table, so the rows may stand in any order. The first two functions fall back
 * to lower rows, while the streak search wants exact matches.
 */
#include "config/operations/pvp_battle_config.h"

#include <tuple>
#include <utility>

#include "config/game_data.h"
#include "foundation/collections/lists.h"

namespace vorn {

const config::PVPBattleConfig* FindPvpBattleConfig(const GameData& data, int32_t castleLevel,
                                                   int32_t battleStage) {
  const config::PVPBattleConfig* best = nullptr;
  for (const config::PVPBattleConfig& row : data.pvpBattleConfig) {
    // These comparisons hold across signed and unsigned types, so a negative argument doesn't turn
    // into a huge number.
    if (std::cmp_greater(row.castleLevel, castleLevel)) continue;
    if (std::cmp_greater(row.battleStage, battleStage)) continue;
    // The castle level outranks the stage: for level 6 and stage 2, the row (5, 0) beats (3, 2).
    if (!best || std::tie(row.castleLevel, row.battleStage) >
                     std::tie(best->castleLevel, best->battleStage)) {
      best = &row;
    }
  }
  return best;
}

const config::PVPBattleConfig* FindNextPvpBattleConfigWithChest(const GameData& data,
                                                                int32_t castleLevel,
                                                                int32_t currentStage) {
  const config::PVPBattleConfig* next = FindPvpBattleConfig(data, castleLevel, currentStage + 1);
  if (!next || next->chest()) return next;
  const config::PVPBattleConfig* withChest = nullptr;
  for (const config::PVPBattleConfig& row : data.pvpBattleConfig) {
    // Stays at the castle level of the row found, which may be lower than the player's.
    if (row.castleLevel == next->castleLevel && row.battleStage > next->battleStage &&
        row.chest() && (!withChest || row.battleStage < withChest->battleStage)) {
      withChest = &row;
    }
  }
  return withChest;
}

int32_t GetStreakWhereHonourAwarded(const GameData& data, int32_t castleLevel) {
  for (int32_t streak = 0;; ++streak) {
    const config::PVPBattleConfig* row =
        Find(data.pvpBattleConfig, [&](const config::PVPBattleConfig& candidate) {
          return std::cmp_equal(candidate.castleLevel, castleLevel) &&
                 std::cmp_equal(candidate.battleStage, streak);
        });
    // The first gap in the stages ends the loop, so it can't run past the table. A castle level
    // without rows gives 0.
    if (!row || row->attackLossHonor > 0) return streak;
  }
}

}  // namespace vorn

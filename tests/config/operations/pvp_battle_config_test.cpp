/*
 * Checks the lookups in the PvP table by castle level and battle stage. ConfigWith turns short
 * rows into a config, and the tests compare the returned pointers with places in the table, so the
 * order of the rows matters.
 */
#include "config/operations/pvp_battle_config.h"

#include <gtest/gtest.h>

#include "config/game_data.h"

namespace vorn {
namespace {

struct Row {
  uint32_t castleLevel, battleStage;
  bool hasChest = false;
  int32_t lossHonour = 0;
};

config::GameConfig ConfigWith(std::initializer_list<Row> rows) {
  config::GameConfig config;
  config.clientChests.resize(1);
  config.clientChests[0].id = "crate";
  for (const Row& row : rows) {
    config::PVPBattleConfig& settings = config.pvpBattleConfig.emplace_back();
    settings.castleLevel = row.castleLevel;
    settings.battleStage = row.battleStage;
    settings.attackLossHonor = row.lossHonour;
    if (row.hasChest) settings.chest_id = "crate";
  }
  return config;
}

// Rows above the level or stage asked for drop out. Of the two equal rows {5, 2} the first wins,
// and level 4 at stage 2 finds nothing, as its rows start at stage 3.
TEST(PvpBattleConfig, TakesTheHighestLevelThenTheHighestStage) {
  const GameData data(ConfigWith({{4, 3}, {5, 1}, {5, 2}, {3, 9}, {5, 2}}));
  const auto* rows = data.pvpBattleConfig.data();
  EXPECT_EQ(FindPvpBattleConfig(data, 5, 2), &rows[2]);
  EXPECT_EQ(FindPvpBattleConfig(data, 99, 1), &rows[1]);
  EXPECT_EQ(FindPvpBattleConfig(data, 4, 2), nullptr);
  EXPECT_EQ(FindPvpBattleConfig(data, -1, 2), nullptr);
  EXPECT_EQ(FindPvpBattleConfig(data, 5, -1), nullptr);
}

TEST(PvpBattleConfig, LooksAheadForAChest) {
  const GameData data(
      ConfigWith({{1, 1, true}, {1, 2}, {1, 5, true}, {1, 3, true}, {2, 1}, {1, 4}}));
  const auto* rows = data.pvpBattleConfig.data();
  EXPECT_EQ(FindNextPvpBattleConfigWithChest(data, 1, 0), &rows[0]);
  // Stage 3 is nearer than stage 5, though it stands later in the table.
  EXPECT_EQ(FindNextPvpBattleConfigWithChest(data, 1, 1), &rows[3]);
  EXPECT_EQ(FindNextPvpBattleConfigWithChest(data, 2, 0), nullptr);
}

// The search climbs from streak 0 and ends at the first stage that pays or has no row for that
// level.
TEST(PvpBattleConfig, FindsTheFirstStreakThatPaysHonour) {
  const GameData data(ConfigWith({{1, 0}, {1, 2, false, 5}, {1, 1}, {2, 0}}));
  EXPECT_EQ(GetStreakWhereHonourAwarded(data, 1), 2);
  EXPECT_EQ(GetStreakWhereHonourAwarded(data, 2), 1) << "no settings";
  EXPECT_EQ(GetStreakWhereHonourAwarded(data, 3), 0);
}

}  // namespace
}  // namespace vorn

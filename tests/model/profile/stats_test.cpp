/*
 * Checks that a stat keeps a total and also sums by day, counted back from the player's clock, and
 * how a list with a repeated name is read.
 */
#include <gtest/gtest.h>

#include "model/context/demo_player.h"
#include "model/profile/player_stats.h"

namespace vorn {
namespace {

using namespace std::chrono_literals;

TEST(PlayerStats, KnowTheTotalAndTheLastDays) {
  DemoPlayer player;
  player.now = std::chrono::sys_days(2024y / 3 / 1) + 18h;
  PlayerStats& stats = player.user.Stats();
  int announced = 0;
  const Subscription subscription = stats.preStatChange.Subscribe([&] { ++announced; });
  stats.AddStat("offence-won", 3);
  stats.AddStat("offence-won", 2);
  player.now += 24h;
  stats.AddStat("offence-won", 4);
  EXPECT_EQ(announced, 3);

  EXPECT_EQ(stats.GetStat("offence-won"), 9);
  EXPECT_EQ(stats.GetStatSum("offence-won", 0), 0);
  // One day means today alone, the 4 of 2 March. Two days add the 3 + 2 of 1 March.
  EXPECT_EQ(stats.GetStatSum("offence-won", 1), 4);
  EXPECT_EQ(stats.GetStatSum("offence-won", 2), 9);
  player.now = std::chrono::sys_days(2024y / 3 / 8);
  // Without a number the sum covers seven days, here 2 to 8 March.
  EXPECT_EQ(stats.GetStatSum("offence-won"), 4);  // the day that began a week ago is out

  stats.AddStat("best-streak", 5);
  EXPECT_EQ(stats.GetStat("best-streak"), 5);
  // This stat has a total but no sums by day.
  EXPECT_EQ(stats.GetStatSum("best-streak"), 0);
}

TEST(StatsMap, KeepsTheFirstOfTwoWithOneName) {
  StatsMap stats;
  stats.PopulateFromTO({{"b", 1, {}}, {"a", 2, {}}, {"b", 3, {}}});
  EXPECT_EQ(stats.GetStat("b"), 1);
  EXPECT_EQ(stats.GetStat("a"), 2);
  ASSERT_EQ(stats.Stats().size(), 2u);
  EXPECT_EQ(stats.Stats()[0].id, "b");
}

}  // namespace
}  // namespace vorn

/*
 * Checks what it costs to skip a span of time, with prices made up in the test for a minute, an
 * hour, a day and a week.
 */
#include "model/requirements/time_cost.h"

#include <gtest/gtest.h>

#include "config/game_data.h"

namespace vorn {
namespace {

using namespace std::chrono_literals;

TEST(TimeCost, FollowsThePricesOfWholeUnits) {
  config::GameConfig game;
  config::Globals& globals = game.globals.Ensure();
  globals.timeSkipFreeSecs = 300;
  globals.timeSkipMin = 1;
  globals.timeSkipHour = 20;
  globals.timeSkipDay = 250;
  globals.timeSkipWeek = 1000;
  globals.returnTimeSkipHour = 7;
  const GameData data(std::move(game));

  // The free 300 seconds come off first. Four days are 3/6 of the way from a day to a week: 250 +
  // 750 / 2 = 625. Eight days cost a week and a day, 1000 + 250, and seventy days cost ten weeks.
  const struct {
    TimeSpan time;
    int32_t cost;
  } cases[] = {
      {-1h, 0},
      {5min, 0},
      {5min + 500ms, 0},  // less than a second is left to pay for
      {5min + 1s, 1},
      {5min + 1min, 1},
      {5min + 1h, 20},
      {5min + 24h, 250},
      {5min + 4 * 24h, 625},  // halfway from a day to a week
      {5min + 7 * 24h, 1000},
      {5min + 8 * 24h, 1250},
      {5min + 70 * 24h, 10000},
  };
  for (const auto& [time, cost] : cases) {
    EXPECT_EQ(TimeCost::GetCostForTime(data, time), cost) << time.count() << " ms";
  }
  // 250 * 0.125 is 31.25, and fractions are rounded up.
  EXPECT_EQ(TimeCost::GetAdjustedCostForTime(data, 5min + 24h, 0.125f), 32);  // of 31.25
  EXPECT_EQ(TimeCost::GetCostForReturnTime(data, 1h), 7);
}

}  // namespace
}  // namespace vorn

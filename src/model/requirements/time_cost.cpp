/*
 * Turns a waiting time into a premium price. The public functions choose the set of prices from
 * the globals, one for ordinary waits and one for returning troops, and GetCost does the sum for
 * both.
 */
#include "model/requirements/time_cost.h"

#include <algorithm>
#include <cmath>

#include "config/game_data.h"
#include "foundation/math/rounding.h"

namespace vorn::TimeCost {
namespace {

struct Prices {
  float freeSeconds, minute, hour, day, week;
};

// A curve through the four prices, in straight lines. Each whole week costs the same.
int32_t GetCost(TimeSpan time, const Prices& prices) {
  // Free seconds are taken off first, and the largest unit left picks the line. With 300 of them,
  // an hour at 20 and a day at 260, 9300 seconds leave 2.5 hours: 20 + 240 / 23 * 1.5 = 35.65, so
  // 36.
  const double seconds = static_cast<double>(time.count()) / 1000;
  if (seconds <= prices.freeSeconds) return 0;
  const int64_t paid =
      (time - std::chrono::seconds(RoundToEvenInt(prices.freeSeconds))) / std::chrono::seconds(1);

  const auto s = static_cast<float>(paid % 60);
  const auto m = static_cast<float>(paid / 60 % 60);
  const auto h = static_cast<float>(paid / 3600 % 24);
  const auto d = static_cast<float>(paid / 86400 % 7);
  float cost = static_cast<float>(paid / 604800) * prices.week;
  // The 1 taken off in each line is the unit that its starting price already covers.
  if (d >= 1) {
    cost += prices.day + (prices.week - prices.day) / 6 * (s / 86400 + m / 1440 + d + h / 24 - 1);
  } else if (h >= 1) {
    cost += prices.hour + (prices.day - prices.hour) / 23 * (s / 3600 + m / 60 + h - 1);
  } else if (m >= 1) {
    cost += prices.minute + (prices.hour - prices.minute) / 59 * (m + s / 60 - 1);
  } else {
    cost += prices.minute / 60 * s;
  }
  return std::max(TruncateToInt(std::ceil(cost)), 0);
}

}  // namespace

int32_t GetCostForTime(const GameData& data, TimeSpan time) {
  const config::Globals& globals = data.Globals();
  return GetCost(time, {globals.timeSkipFreeSecs, globals.timeSkipMin, globals.timeSkipHour,
                        globals.timeSkipDay, globals.timeSkipWeek});
}

config::Resource GetSkipPrice(const GameData& data, TimeSpan time) {
  config::Resource price;
  price.type = config::ResourceType::Premium;
  price.amount = GetCostForTime(data, time);
  return price;
}

// Rounds twice: a cost of 20.2 is first 21, and times 1.5 it becomes 32, not 31.
int32_t GetAdjustedCostForTime(const GameData& data, TimeSpan time, float multiplier) {
  return TruncateToInt(std::ceil(static_cast<float>(GetCostForTime(data, time)) * multiplier));
}

int32_t GetCostForReturnTime(const GameData& data, TimeSpan time) {
  const config::Globals& globals = data.Globals();
  return GetCost(
      time, {globals.returnTimeSkipFreeSecs, globals.returnTimeSkipMin, globals.returnTimeSkipHour,
             globals.returnTimeSkipDay, globals.returnTimeSkipWeek});
}

}  // namespace vorn::TimeCost

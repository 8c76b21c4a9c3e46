// What it costs in premium currency not to wait. The last moments of any wait are free.
#pragma once

#include <cstdint>

#include "foundation/time/date_time.h"
#include "records/config/values.h"

namespace vorn {

class GameData;

namespace TimeCost {

// For building work, upgrades and the like.
int32_t GetCostForTime(const GameData& data, TimeSpan time);
config::Resource GetSkipPrice(const GameData& data, TimeSpan time);  // the same as a price
// That price times the multiplier, rounded up. Nobody needs it yet.
int32_t GetAdjustedCostForTime(const GameData& data, TimeSpan time, float multiplier);
// For a troop's rest after a battle.
int32_t GetCostForReturnTime(const GameData& data, TimeSpan time);

}  // namespace TimeCost
}  // namespace vorn

/*
 * Reads the time, duration, loot and zone of a stored battle. The duration is counted in ticks of
 * the recorded inputs and only then turned into time. A battle without the part in question gives
 * zero, an empty list or null.
 */
#include "config/operations/battle_results.h"

#include "config/game_data.h"
#include "foundation/math/rounding.h"
#include "foundation/time/world_time.h"
#include "records/net/model.h"

namespace vorn {

DateTime GetTimestamp(const model::BattleResultTO& result) {
  return UnixMsToDateTime(static_cast<int64_t>(result.timestamp));
}

TimeSpan GetTimeTaken(const model::BattleResultTO& result, bool ignorePreBattleStage) {
  if (!result.replay || result.replay->inputs.empty()) return TimeSpan(0);
  const std::vector<model::PlayerInputTO>& inputs = result.replay->inputs;
  int64_t ticks = inputs.back().tickNumber;
  // Inputs from tick 40 to tick 400 leave 360 ticks. Only the two ends are read, so the list has
  // to be in the order of its ticks.
  if (ignorePreBattleStage) ticks -= inputs.front().tickNumber;
  // Rounded to whole TimeSpan units before the multiplication, which is then exact.
  constexpr auto kTick =
      std::chrono::round<TimeSpan>(std::chrono::duration<float>(Constants::WORLD_DELTA_TIME));
  return ticks * kTick;
}

std::vector<config::Resource> GetRaidedResources(const model::BattleResultTO& result) {
  std::vector<config::Resource> resources;
  if (!result.raided) return resources;
  for (const model::RaidedResourceTO& raided : result.raided->resources) {
    // The amounts come from another player's client.
    const double amount = static_cast<double>(raided.storageAmount) + raided.mineAmount;
    // The sum is a double, so two large amounts can't overflow an integer before the cut to int.
    resources.push_back({raided.type, TruncateToInt(amount)});
  }
  return resources;
}

const config::BattleZoneTemplate* FindBattleZone(const GameData& data, std::string_view id,
                                                 config::BattleType type) {
  if (id.empty()) return nullptr;
  if (type != config::BattleType::BTPointEvent) return data.GetBattleZoneConfigById(id);
  const config::EventBattleZoneTemplate* ofEvent = data.GetEventBattleZoneConfigById(id);
  return ofEvent ? ofEvent->battleZoneConfig.get() : nullptr;
}

}  // namespace vorn

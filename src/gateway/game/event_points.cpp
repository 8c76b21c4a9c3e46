#include "gateway/game/event_points.h"

#include <algorithm>
#include <string>
#include <vector>

#include "config/game_data.h"
#include "config/operations/live_records.h"
#include "foundation/collections/lists.h"
#include "foundation/math/rounding.h"
#include "gateway/game/grants.h"
#include "gateway/game/served_player.h"
#include "model/events/points_event_config.h"

namespace vorn {
namespace {

template <class Record>
Record& RecordOfEvent(std::vector<Record>& records, const std::string& eventId) {
  Record* found = Find(records, [&](const Record& each) { return each.eventId == eventId; });
  return found ? *found : records.emplace_back(Record{.eventId = eventId});
}

// A full totaliser begins anew, as often as the event allows.
int32_t TimesReached(const liveconfig::PointsEvent& event, const liveconfig::TotaliserReward& step,
                     int32_t points) {
  if (points < step.eventPointsRequired) return 0;
  const int32_t full = GetHighestTotaliserReward(&event)->eventPointsRequired;
  const int32_t times = 1 + (points - step.eventPointsRequired) / std::max(full, 1);
  const int32_t most = event.maxEventRunThroughs;
  return most < 0 ? times : std::min(times, std::max(most, 1));
}

// The client counts each prize by its id, so that is named as the source.
void GrantStep(ServedPlayer& player, const std::string& eventId,
               const liveconfig::TotaliserReward& step) {
  for (const std::string& rewardId : step.eventRewardIds) {
    const auto* prize = player.Data().GetEventRewardById(rewardId);
    if (!prize) continue;
    Grant(player, {&prize->reward, 1}, {config::RewardSourceType::PointsEvent, rewardId});
    RecordOfEvent(player.account.eventRewards, eventId).rewards.push_back({rewardId, 1});
  }
}

}  // namespace

void AddEventPoints(ServedPlayer& player, int32_t points) {
  const auto* event = player.User().Context().PointsEvents().GetRunningPointsEventAt(player.Now());
  if (!event || points <= 0) return;
  int32_t& total = RecordOfEvent(player.account.eventPoints, event->id).points;
  const int32_t before = std::exchange(total, Saturate(int64_t{total} + points));

  // The totaliser of an alliance's event counts the points of all its members.
  if (event->eventType != liveconfig::PointsEventType::Individual) return;
  for (const liveconfig::TotaliserReward& step : event->totaliserRewards) {
    const int32_t times = TimesReached(*event, step, total) - TimesReached(*event, step, before);
    for (int32_t i = 0; i < times; ++i) GrantStep(player, event->id, step);
  }
}

}  // namespace vorn

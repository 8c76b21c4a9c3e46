/*
 * Adds up what a player scores in an event and grants the totaliser steps that the score reaches.
 * AddEventPoints hands points to the alliance or, for other events, on to SetEventPoints, which
 * compares how often each step has been reached with how often its prize is on record. Because
 * grants are recorded in the account, setting the same score again grants nothing twice.
 */
#include "gateway/game/event_points.h"

#include <algorithm>
#include <string>
#include <vector>

#include "config/game_data.h"
#include "config/operations/live_records.h"
#include "foundation/collections/lists.h"
#include "foundation/math/rounding.h"
#include "gateway/game/contests/alliance_events.h"
#include "gateway/game/grants.h"
#include "gateway/game/served_player.h"
#include "gateway/game/society/alliances.h"
#include "model/events/points_event_config.h"

namespace vorn {
namespace {

// Of the events of long ago none is kept.
template <class Record>
Record& RecordOfEvent(std::vector<Record>& records, const std::string& eventId) {
  // New records go to the end, so the first is the one added longest ago, and a twenty-first event
  // pushes it out. A lookup adds a record if there is none, and that may move the others: don't
  // hold the reference across another call.
  constexpr size_t kKept = 20;
  Record* found = Find(records, [&](const Record& each) { return each.eventId == eventId; });
  if (found) return *found;
  if (records.size() >= kKept) records.erase(records.begin());
  return records.emplace_back(Record{.eventId = eventId});
}

// A full totaliser begins anew, as often as the event allows.
int32_t TimesReached(const liveconfig::PointsEvent& event, const liveconfig::TotaliserReward& step,
                     int32_t points) {
  if (points < step.eventPointsRequired) return 0;
  const int32_t full = GetHighestTotaliserReward(&event)->eventPointsRequired;
  // With a full totaliser of 100 and a step at 30, 250 points give 1 + 220 / 100 = 3 times: at 30,
  // 130 and 230. A negative limit means no limit, while 0 and 1 both allow one run.
  const int32_t times = 1 + (points - step.eventPointsRequired) / std::max(full, 1);
  const int32_t most = event.maxEventRunThroughs;
  return most < 0 ? times : std::min(times, std::max(most, 1));
}

int32_t TimesGranted(ServedPlayer& player, const std::string& eventId,
                     const liveconfig::TotaliserReward& step) {
  int32_t times = 0;
  for (const auto& prize : RecordOfEvent(player.account.eventRewards, eventId).rewards) {
    // The prizes of a step are granted together, so its first id stands for the whole step.
    // Counting each id would multiply the times.
    if (!step.eventRewardIds.empty() && prize.rewardId == step.eventRewardIds[0]) {
      times += prize.count;
    }
  }
  return times;
}

// The client counts each prize by its id, so that is named as the source.
void GrantStep(ServedPlayer& player, const liveconfig::PointsEvent& event,
               const liveconfig::TotaliserReward& step) {
  // An alliance's points may reach him when the next event has begun.
  const int64_t earned = std::min(player.nowMs, static_cast<int64_t>(event.eventEndTime) - 1);
  for (const std::string& rewardId : step.eventRewardIds) {
    const auto* prize = FindEventPrize(player, event.id, rewardId);
    if (!prize) continue;
    const RewardSource source{config::RewardSourceType::PointsEvent, rewardId, earned};
    if (Grant(player, {&prize->reward, 1}, source).empty()) continue;
    RecordOfEvent(player.account.eventRewards, event.id).rewards.push_back({rewardId, 1});
  }
}

bool HasScored(const ServedPlayer& player, const liveconfig::PointsEvent& event) {
  if (event.eventType != liveconfig::PointsEventType::Alliance) {
    // Searches directly instead of through RecordOfEvent, which would add a record just for
    // asking.
    const auto* record = Find(player.account.eventPoints,
                              [&](const auto& each) { return each.eventId == event.id; });
    return record && record->points > 0;
  }
  const auto own = FindMembership(player);
  if (!own) return false;
  const auto scores = ListEventScores(player, *own.alliance, event, player.nowMs);
  return Find(scores, [&](const EventScore& score) { return score.clide == player.Clide(); });
}

}  // namespace

const config::EventReward* FindEventPrize(const ServedPlayer& player, const std::string& eventId,
                                          const std::string& rewardId) {
  // The config may have changed since the event began and lack the prize by now. Then the config
  // version noted at the event's beginning is searched.
  if (const auto* prize = player.Data().GetEventRewardById(rewardId)) return prize;
  const gateway::BegunEvent* begun = FindBegunEvent(player, eventId);
  return begun ? player.Service().DataOf(begun->gameConfig).GetEventRewardById(rewardId) : nullptr;
}

gateway::BegunEvent* FindBegunEvent(const ServedPlayer& player, const std::string& eventId) {
  gateway::LiveCourse* live = player.society.live.get();
  if (!live) return nullptr;
  return Find(live->begun, [&](const auto& each) { return each.event->id == eventId; });
}

void AddEventPoints(ServedPlayer& player, int32_t points) {
  const auto* event = player.User().Context().PointsEvents().GetRunningPointsEventAt(player.Now());
  if (!event || points <= 0) return;
  if (event->eventType == liveconfig::PointsEventType::Alliance) {
    return ContributeToEvent(player, *event, points);
  }
  const int32_t before = RecordOfEvent(player.account.eventPoints, event->id).points;
  // The sum is made in 64 bits, so it can't overflow before it is brought back into the range of
  // int32_t.
  SetEventPoints(player, *event, Saturate(int64_t{before} + points));
}

void SetEventPoints(ServedPlayer& player, const liveconfig::PointsEvent& event, int32_t points) {
  RecordOfEvent(player.account.eventPoints, event.id).points = points;
  for (const liveconfig::TotaliserReward& step : event.totaliserRewards) {
    // A step reached 3 times and granted once is due twice. If the score is set lower than before,
    // the difference is zero or negative: nothing is granted and nothing taken back.
    const int32_t due = TimesReached(event, step, points) - TimesGranted(player, event.id, step);
    for (int32_t i = 0; i < due; ++i) GrantStep(player, event, step);
  }
}

liveconfig::LiveConfig LiveConfigFor(const ServedPlayer& player) {
  // Works on a copy, since clearing the requirements is for this player alone and the service's
  // config serves the others too.
  liveconfig::LiveConfig live = player.Service().Live();
  for (liveconfig::PointsEvent& event : live.pointsEvents) {
    if (HasScored(player, event)) event.participationRequirements.clear();
  }
  return live;
}

}  // namespace vorn

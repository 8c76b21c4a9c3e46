#include "gateway/game/live_cycles.h"

#include <algorithm>
#include <iterator>
#include <string>
#include <vector>

#include "config/operations/live_records.h"

namespace vorn {
namespace {

constexpr char kNumberFollows = '@';

struct Cycle {
  int64_t number;  // from 0
  DateTime start;
  DateTime end;
};

// The one that is on, of many that follow one another. What takes no time has one only.
Cycle FindCycle(DateTime first, TimeSpan length, DateTime now) {
  if (length <= TimeSpan::zero()) return {0, first, DateTime::max()};
  const int64_t past = std::max<int64_t>((now - first) / length, 0);
  return {past, first + past * length, first + (past + 1) * length};
}

// What a player has done in one counts by its id, and must not count in the next cycle.
template <class Records>
void Renew(Records& records, int64_t number) {
  if (number == 0) return;
  for (auto& record : records) record.id += kNumberFollows + std::to_string(number + 1);
}

TimeSpan LengthOf(const liveconfig::LiveConfig& live, uint64_t end) {
  return TimeSpan(static_cast<int64_t>(std::max(end, live.publishTimestamp)) -
                  static_cast<int64_t>(live.publishTimestamp));
}

// After those of the cycles before, for who has been away hears how they ended.
std::vector<liveconfig::PointsEvent> DateEvents(const liveconfig::LiveConfig& written,
                                                const Cycle& current) {
  constexpr int64_t kPastCycles = 4;
  std::vector<liveconfig::PointsEvent> events;
  for (int64_t past = std::min(current.number, kPastCycles); past >= 0; --past) {
    liveconfig::LiveConfig live{written};
    Republish(live, current.start - past * (current.end - current.start));
    Renew(live.pointsEvents, current.number - past);
    std::ranges::move(live.pointsEvents, std::back_inserter(events));
  }
  return events;
}

}  // namespace

LiveCycle MakeLiveCycle(const liveconfig::LiveConfig& written, DateTime first, DateTime now) {
  uint64_t offersEnd = 0;
  uint64_t eventsEnd = 0;
  for (const auto& offer : written.timeLimitedBundles) {
    offersEnd = std::max(offersEnd, offer.endTime);
  }
  for (const auto& chest : written.timeLimitedChests) {
    offersEnd = std::max(offersEnd, chest.endTime);
  }
  for (const liveconfig::PointsEvent& event : written.pointsEvents) {
    eventsEnd = std::max({eventsEnd, event.eventEndTime, event.visibleEndTime});
  }
  const Cycle offers = FindCycle(first, LengthOf(written, offersEnd), now);
  const Cycle events = FindCycle(first, LengthOf(written, eventsEnd), now);

  LiveCycle cycle{written, std::min(offers.end, events.end)};
  Republish(cycle.config, events.start);  // only for the version, which names both starts
  Republish(cycle.config, offers.start);
  Renew(cycle.config.timeLimitedBundles, offers.number);
  cycle.config.pointsEvents = DateEvents(written, events);
  // Clients take only what is later than what they have.
  cycle.config.publishTimestamp = ToLiveTime(std::max(offers.start, events.start));
  return cycle;
}

std::string_view NameOfEvent(std::string_view eventId) {
  return eventId.substr(0, eventId.find(kNumberFollows));
}

}  // namespace vorn

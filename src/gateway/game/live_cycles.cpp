#include "gateway/game/live_cycles.h"

#include <fmt/format.h>

#include <algorithm>
#include <utility>

#include "config/operations/live_records.h"
#include "foundation/collections/lists.h"

namespace vorn {
namespace {

using gateway::LiveCourse;
using gateway::LiveRound;
using liveconfig::LiveConfig;
using liveconfig::PointsEvent;

constexpr char kNumberFollows = '@';

// What a player has done in one counts by its id, and must not count in the next round.
template <class Records>
void Number(Records& records, int32_t round) {
  if (round == 1) return;
  for (auto& record : records) record.id += kNumberFollows + std::to_string(round);
}

int64_t SincePublication(const LiveConfig& written, uint64_t time) {
  return static_cast<int64_t>(time) - static_cast<int64_t>(written.publishTimestamp);
}

// Gives whether another has begun. What takes no time has one round only.
bool Advance(LiveRound& round, int64_t length, int64_t now) {
  if (length <= 0 || now < round.start + length) return false;
  const int64_t over = (now - round.start) / length;
  round.start += over * length;
  round.number += static_cast<int32_t>(over);
  return true;
}

// How much longer an event is written now than when it began: at half the pace, twice as long.
double LengthRatio(const PointsEvent& written, const PointsEvent& begun) {
  const uint64_t before = begun.eventEndTime - begun.eventStartTime;
  const uint64_t now = written.eventEndTime - written.eventStartTime;
  return before > 0 ? static_cast<double>(now) / static_cast<double>(before) : 1;
}

// The next events count from the end of the last one: as from its own place among those that are
// written now, or if it runs and isn't among them, from the first.
void GoOnWith(LiveCourse& course, const LiveConfig& written, int64_t now) {
  ++course.events->number;
  if (course.begun.empty()) return;
  const PointsEvent& last = *course.begun.back().event;
  const PointsEvent* same = Find(written.pointsEvents, [&](const PointsEvent& each) {
    return each.id == NameOfEvent(last.id);
  });
  auto end = static_cast<int64_t>(last.eventEndTime);
  if (!same && now >= end) return;
  if (same && now > end) {  // what has passed since then counts at the pace of today
    end = now - static_cast<int64_t>(static_cast<double>(now - end) * LengthRatio(*same, last));
    course.passedOver = end;
  }
  course.events->start = end - (same ? SincePublication(written, same->eventEndTime) : 0);
}

// Those that have begun, as they did, and then those to come.
std::vector<PointsEvent> DateEvents(LiveCourse& course, LiveConfig written,
                                    const std::string& gameConfig, int64_t now) {
  constexpr size_t kKept = 12;
  Republish(written, UnixMsToDateTime(course.events->start));
  Number(written.pointsEvents, course.events->number);
  std::ranges::stable_sort(written.pointsEvents, {}, &PointsEvent::eventStartTime);
  std::vector<PointsEvent> coming;
  for (PointsEvent& event : written.pointsEvents) {
    const bool isOver =
        std::cmp_less_equal(event.eventEndTime, course.passedOver) ||
        (!course.begun.empty() && event.eventEndTime <= course.begun.back().event->eventEndTime);
    if (isOver) continue;
    if (std::cmp_less(now, event.eventStartTime)) {
      coming.push_back(std::move(event));
    } else {
      course.begun.push_back({.event = std::move(event), .gameConfig = gameConfig});
    }
  }
  while (course.begun.size() > kKept) course.begun.erase(course.begun.begin());

  std::vector<PointsEvent> events;
  for (const gateway::BegunEvent& begun : course.begun) events.push_back(*begun.event);
  std::ranges::move(coming, std::back_inserter(events));
  return events;
}

}  // namespace

LiveConfig AdvanceLive(LiveCourse& course, const LiveConfig& written, const std::string& gameConfig,
                       int64_t first, int64_t now) {
  if (!course.events) {
    course.offers = course.events = LiveRound{.number = 1, .start = first};
  } else if (course.written != written.version) {
    GoOnWith(course, written, now);
  }
  uint64_t offersEnd = 0;
  uint64_t eventsEnd = 0;
  for (const auto& offer : written.timeLimitedBundles) {
    offersEnd = std::max(offersEnd, offer.endTime);
  }
  for (const auto& chest : written.timeLimitedChests) {
    offersEnd = std::max(offersEnd, chest.endTime);
  }
  for (const PointsEvent& event : written.pointsEvents) {
    eventsEnd = std::max({eventsEnd, event.eventEndTime, event.visibleEndTime});
  }
  const bool hasNewOffers = Advance(*course.offers, SincePublication(written, offersEnd), now);
  const bool hasNewEvents = Advance(*course.events, SincePublication(written, eventsEnd), now);
  if (std::exchange(course.written, written.version) != written.version || hasNewOffers ||
      hasNewEvents) {
    course.servedSince = now;
  }

  LiveConfig live = written;
  Republish(live, UnixMsToDateTime(course.offers->start));
  Number(live.timeLimitedBundles, course.offers->number);
  live.pointsEvents = DateEvents(course, written, gameConfig, now);
  live.publishTimestamp = static_cast<uint64_t>(course.servedSince);
  live.version = fmt::format("{}@{}", written.version, course.servedSince);
  return live;
}

std::string_view NameOfEvent(std::string_view eventId) {
  return eventId.substr(0, eventId.find(kNumberFollows));
}

}  // namespace vorn

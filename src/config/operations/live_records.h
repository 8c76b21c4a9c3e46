// What the records of the live config say by themselves, whoever the player is.
#pragma once

#include <cstdint>
#include <span>
#include <string>
#include <string_view>

#include "foundation/time/date_time.h"
#include "records/forward.h"

namespace vorn {

// ---- Times; the live config has them as Unix ms ----

inline uint64_t ToLiveTime(DateTime time) {
  return static_cast<uint64_t>(DateTimeToUnixMs(time));
}
inline bool IsWithin(DateTime time, uint64_t start, uint64_t end) {
  return start <= ToLiveTime(time) && ToLiveTime(time) < end;
}

// Makes it a version of its own that is published now. Its offers and events move along, so that
// what was written for one week serves in any other.
void Republish(liveconfig::LiveConfig& live, DateTime now);

// ---- Pictures ----

bool IsValid(const liveconfig::LiveImage* image);  // it names a file on the web or a sprite

// The small and the large picture of an event's points. Each stands in for the other.
const liveconfig::LiveImage* GetIconImage(const liveconfig::ResourceVisual* visual);
const liveconfig::LiveImage* GetPortraitImage(const liveconfig::ResourceVisual* visual);

// ---- Who gets it ----

// The entry "row" answers for all countries that aren't listed. An empty list admits every one.
bool CountryValid(std::string_view countryCode, std::span<const config::CountryState> countries);

// ---- Points events; null is an event without anything ----

bool IsPrestigeableEvent(const liveconfig::PointsEvent* event);
const liveconfig::TotaliserReward* GetHighestTotaliserReward(const liveconfig::PointsEvent* event);
// True at any score for an event without prestige levels, or without a limit on them.
bool IsTotaliserMaxedWithPoints(const liveconfig::PointsEvent* event, int32_t points);

// The places of a leaderboard that share a prize: "1", "1,000 - 5,000".
std::string GetTranslation(const config::IntRange& ranks);

}  // namespace vorn

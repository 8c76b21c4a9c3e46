/*
 * Interprets records of the live config without looking at a player's state. Republish is the only
 * function that changes its record: it moves the times by one common distance, so that lengths and
 * gaps stay as they were. The others read and accept null or empty input, which mostly means that
 * there is nothing to show or to win.
 */
#include "config/operations/live_records.h"

#include "foundation/text/lang.h"
#include "foundation/text/letter_case.h"
#include "foundation/text/number_text.h"
#include "foundation/text/split.h"
#include "records/config/live.h"

namespace vorn {

void Republish(liveconfig::LiveConfig& live, DateTime now) {
  // Going from 5000 back to 1000 gives 2^64 - 4000, and adding that to 7000 wraps to 3000. It has
  // to be computed before the publish time itself is shifted.
  const uint64_t by = ToLiveTime(now) - live.publishTimestamp;  // wraps around, to go back
  const auto shift = [by](auto&... times) { ((times += by), ...); };
  shift(live.publishTimestamp);
  // Uses the publish time that was just shifted. Republishing once more appends another "@" part.
  live.version += "@" + std::to_string(live.publishTimestamp);
  for (auto& message : live.debugMessages) shift(message.startTime, message.endTime);
  for (auto& offer : live.timeLimitedBundles) shift(offer.startTime, offer.endTime);
  for (auto& chest : live.timeLimitedChests) shift(chest.startTime, chest.endTime);
  for (auto& event : live.pointsEvents) {
    shift(event.visibleStartTime, event.eventStartTime, event.eventEndTime, event.visibleEndTime);
  }
}

bool IsValid(const liveconfig::LiveImage* image) {
  return image && (!image->url.empty() || !image->sprite.empty());
}

const liveconfig::LiveImage* GetIconImage(const liveconfig::ResourceVisual* visual) {
  if (!visual) return nullptr;
  return (visual->iconImage ? visual->iconImage : visual->portraitImage).get();
}

const liveconfig::LiveImage* GetPortraitImage(const liveconfig::ResourceVisual* visual) {
  if (!visual) return nullptr;
  return (visual->portraitImage ? visual->portraitImage : visual->iconImage).get();
}

bool CountryValid(std::string_view countryCode, std::span<const config::CountryState> countries) {
  if (countries.empty()) return true;
  const std::string country = ToLower(Trim(countryCode));
  bool restOfTheWorld = false;
  for (const config::CountryState& state : countries) {
    // An entry for the country itself decides at once, wherever "row" stands in the list.
    if (!country.empty() && ToLower(Trim(state.code)) == country) return state.enabled;
    // Compared exactly as written, unlike the country codes. Without such an entry unlisted
    // countries are refused.
    if (state.code == "row") restOfTheWorld = state.enabled;
  }
  return restOfTheWorld;
}

bool IsPrestigeableEvent(const liveconfig::PointsEvent* event) {
  // This includes -1, which means no limit.
  return event && event->maxEventRunThroughs != 0;
}

const liveconfig::TotaliserReward* GetHighestTotaliserReward(const liveconfig::PointsEvent* event) {
  // Relies on the list starting with the highest reward; nothing is sorted here.
  return event && !event->totaliserRewards.empty() ? &event->totaliserRewards.front() : nullptr;
}

bool IsTotaliserMaxedWithPoints(const liveconfig::PointsEvent* event, int32_t points) {
  if (event && event->maxEventRunThroughs == -1) return true;
  const liveconfig::TotaliserReward* top = GetHighestTotaliserReward(event);
  // With 500 points for the top reward and 3 run-throughs, 1500 points are needed. The product is
  // taken in 64 bits, as it may exceed an int32_t. A top reward exists only if there is an event,
  // so reading the event is fine.
  return top && points >= int64_t{top->eventPointsRequired} * event->maxEventRunThroughs;
}

std::string GetTranslation(const config::IntRange& ranks) {
  if (ranks.min == ranks.max) return AddCommasToNumber(ranks.min);
  return Lang::Tran("leaderboard-position-range",
                    {{"Min", AddCommasToNumber(ranks.min)}, {"Max", AddCommasToNumber(ranks.max)}},
                    "[Min] - [Max]");
}

}  // namespace vorn

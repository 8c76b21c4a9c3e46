/*
 * Keeps counters in a list in the order of their arrival, with a map from id to index for the
 * lookup. Totals and daily amounts are written separately, and neither adjusts the other. Entries
 * are only appended, so the indices hold until PopulateFromTO rebuilds both.
 */
#include "model/profile/stats_map.h"

#include <algorithm>

#include "foundation/logging/logger.h"

namespace vorn {

void StatsMap::PopulateFromTO(const std::vector<model::StatTO>& stats) {
  stats_.clear();
  places_.clear();
  for (const model::StatTO& stat : stats) {
    // The emplace fails for an id that is already there, so the first entry wins and a later one
    // is only logged.
    if (places_.emplace(stat.id, stats_.size()).second) {
      stats_.push_back(stat);
    } else {
      Logger::ErrorCh(LogChannels::Notification, 29, "Received duplicate stat (" + stat.id,
                      std::to_string(stat.sum) + ") when PopulateFromTO");
    }
  }
}

int64_t StatsMap::GetStat(std::string_view statId) const {
  const model::StatTO* stat = Find(statId);
  return stat ? stat->sum : 0;
}

void StatsMap::SetStat(std::string_view statId, int64_t amount) {
  FindOrAdd(statId).sum = amount;
}

int64_t StatsMap::GetStatSum(std::string_view statId, int32_t days, DateTime now) const {
  const model::StatTO* stat = Find(statId);
  if (!stat) return 0;
  // Days are stamped with their start. For 7 days at noon on the 10th the bound is noon on the
  // 3rd, so the 4th to the 10th count.
  const int64_t after = DateTimeToUnixMs(now - std::chrono::days(days));
  int64_t sum = 0;
  for (const model::StatValueTO& day : stat->values) {
    if (day.time > after) sum += day.value;
  }
  return sum;
}

void StatsMap::IncrementTimeStat(std::string_view statId, int64_t amount, DateTime now) {
  const int64_t today = DateTimeToUnixMs(std::chrono::floor<std::chrono::days>(now));
  std::vector<model::StatValueTO>& days = FindOrAdd(statId).values;
  // The search needs the days sorted by time, and inserting at the place it finds keeps them so.
  const auto day = std::lower_bound(
      days.begin(), days.end(), today,
      [](const model::StatValueTO& value, int64_t time) { return value.time < time; });
  if (day != days.end() && day->time == today) {
    day->value += amount;
  } else {
    days.insert(day, {amount, today});
  }
}

const model::StatTO* StatsMap::Find(std::string_view statId) const {
  const auto place = places_.find(statId);
  return place == places_.end() ? nullptr : &stats_[place->second];
}

model::StatTO& StatsMap::FindOrAdd(std::string_view statId) {
  if (const auto place = places_.find(statId); place != places_.end()) return stats_[place->second];
  places_.emplace(statId, stats_.size());
  model::StatTO& stat = stats_.emplace_back();
  stat.id = statId;
  return stat;
}

}  // namespace vorn

// Named counters. Besides its total each has the amount of every day on which something was
// counted.
#pragma once

#include <cstdint>
#include <map>
#include <string>
#include <string_view>
#include <vector>

#include "foundation/time/date_time.h"
#include "records/net/model.h"

namespace vorn {

class StatsMap {
 public:
  void PopulateFromTO(const std::vector<model::StatTO>& stats);
  const std::vector<model::StatTO>& Stats() const { return stats_; }

  // The total; 0 for what was never counted.
  int64_t GetStat(std::string_view statId) const;
  void SetStat(std::string_view statId, int64_t amount);

  // Of today and the days before it, so many in all.
  int64_t GetStatSum(std::string_view statId, int32_t days, DateTime now) const;
  // Counts for today and leaves the total alone.
  void IncrementTimeStat(std::string_view statId, int64_t amount, DateTime now);

 private:
  const model::StatTO* Find(std::string_view statId) const;
  model::StatTO& FindOrAdd(std::string_view statId);

  std::vector<model::StatTO> stats_;
  std::map<std::string, size_t, std::less<>> places_;  // in the list, by id
};

}  // namespace vorn

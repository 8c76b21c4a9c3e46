/*
 * Keeps the user's counters in a StatsMap, to which it supplies the current time.
 */
#include "model/profile/player_stats.h"

#include "model/context/model_context.h"

namespace vorn {

void PlayerStats::PopulateFromTO(const model::PlayerTO& to) {
  PopulateFromTO(to.stats);
}

void PlayerStats::PopulateToTO(model::PlayerTO& to) const {
  to.stats = stats_.Stats();
}

int64_t PlayerStats::GetStatSum(std::string_view statId, int32_t days) const {
  return stats_.GetStatSum(statId, days, Context().Now());
}

void PlayerStats::SetStat(std::string_view statId, int64_t value) {
  // Raised before the write, so a listener that calls GetStat still reads the old total.
  preStatChange.Raise();
  stats_.SetStat(statId, value);
}

void PlayerStats::AddStat(std::string_view statId, int64_t value) {
  SetStat(statId, GetStat(statId) + value);
  if (!statId.starts_with("best")) stats_.IncrementTimeStat(statId, value, Context().Now());
}

}  // namespace vorn

// Stats in the player's language, with the markup that colours what effects and upgrades change.
#pragma once

#include <string>
#include <vector>

#include "ui/stats/entity_stats.h"

namespace vorn {

struct StatFormat {
  int decimals = 2;    // at most; see AddCommasToFloat
  bool round = false;  // the value first; not the upper end of a range
};

std::string GetLocalisedName(const config::EntityStat& stat);
// "1,200", "15 - 30", "4 s" or its word.
std::string GetLocalisedValue(const config::EntityStat& stat, StatFormat format = {});
// How many a row of whole numbers still needs for this stat, which may be null.
int GetDecimalPlaces(const config::EntityStat* stat);

// ---- Against the next level. Either stat may be null ----
// "10 +2", or the value alone when it stays.
std::string GenerateDiffValueString(const config::EntityStat* stat, const config::EntityStat* next);
// A line for each, "Health: 10 +2". With next stats, only for those that are among them.
std::string CombinedStatsString(const EntityStats& stats, const EntityStats& nextStats = {});
// Its own tooltip, or the lines of itself and its sub-stats. Empty when it has neither.
std::string GetTooltipString(const config::EntityStat* stat, const config::EntityStat* next);
// Of the next stats, those that are new or read otherwise.
std::vector<std::string> GetChangedStatNames(const EntityStats& stats,
                                             const EntityStats& nextStats);

}  // namespace vorn

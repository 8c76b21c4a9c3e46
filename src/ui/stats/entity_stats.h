// The figures that screens show of a level of a building, a troop or a combiner. stat_texts.h turns
// them into words, and a StatList shows them.
#pragma once

#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "records/config/entity.h"

namespace vorn {

class ModelContext;
class TileEntity;

using EntityStats = std::vector<config::EntityStat>;

struct EntityStatSettings {
  // Where damage, attack speed, range and damage type go: after the damage per second, into its
  // `subStats`, or nowhere.
  enum class SubstatDisplay { kUnroll, kToolTip, kHide };

  SubstatDisplay substatDisplay = SubstatDisplay::kUnroll;
  const TileEntity* entity = nullptr;  // whose abilities, effects and power core count
};

// Health, damage, what its kind has, then those of the config. Empty for null.
EntityStats GenerateStats(const ModelContext& context, const config::EntityTemplate* level,
                          const EntityStatSettings& settings = {});

// A stat, and the same at the first and the last level of its line where those have it.
struct EntityStatWithMinMax {
  config::EntityStat current;
  std::optional<config::EntityStat> min, max;
};
// With `statNames` only those. A range or speed that no longer grows has the greatest of all lines
// as its `max`, so that its bar still says something.
std::vector<EntityStatWithMinMax> GenerateStatsWithMinMaxLevels(
    const ModelContext& context, const config::EntityTemplate* level,
    std::span<const std::string> statNames = {}, const EntityStatSettings& settings = {});

// The first of that name, also among the sub-stats; null for none.
const config::EntityStat* FindStat(const EntityStats& stats, std::string_view name);
// Puts a copy of its sub-stats after each stat.
void UnrollSubStats(EntityStats& stats);

}  // namespace vorn

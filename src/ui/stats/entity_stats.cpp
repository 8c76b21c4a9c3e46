/*
 * Works out the figures of a level in a fixed series of steps that all append to one list and read
 * their inputs from one StatSource: health, damage, what only buildings or troops have, then the
 * configured stats. The configured ones come last because they give way to a stat of the same name
 * that is already there. For a comparison the same steps run for the first, the last and the
 * current level of a line, and the results are matched by name.
 */
#include "ui/stats/entity_stats.h"

#include "config/entities/levels.h"
#include "config/operations/entity_levels.h"
#include "foundation/collections/lists.h"
#include "foundation/math/rounding.h"
#include "model/context/model_context.h"
#include "records/config/combat.h"
#include "ui/stats/damage_stats.h"
#include "ui/stats/entity_stat_names.h"
#include "ui/stats/stat_source.h"

namespace vorn {
namespace {

using config::EntityStat;
using config::EntityTemplate;

const EntityStat* FindWithoutSubStats(const EntityStats& stats, std::string_view name) {
  return Find(stats, [&](const EntityStat& stat) { return stat.name == name; });
}

// ---- One level ----

float BonusHealth(const StatSource& source) {
  // With an entity the bonus is what StatSource gathered from its effects, and the passives of the
  // level are not asked. Otherwise a bonus that is not additive is a share of the level's hp: 0.1
  // of 500 adds 50.
  if (source.settings.entity) return source.effects.healthAdd;
  const auto* bonus = source.FirstPassive(&config::EffectTemplate::bonusHealth);
  if (!bonus) return 0;
  return bonus->additive ? bonus->value : bonus->value * static_cast<float>(source.level.hp);
}

// The bonus is already in the sum; Modified gets it only to mark the stat as raised or lowered.
// The test for zero comes before the rounding, so a level without hp or bonus has no health stat
// at all.
void AddHealthStat(EntityStats& stats, const StatSource& source) {
  const float bonus = BonusHealth(source);
  const float health = static_cast<float>(source.level.hp) + bonus;
  if (health == 0) return;
  const auto rounded = static_cast<float>(RoundToEven(health));
  stats.push_back(
      Modified(source.NumberStat(EntityStatNames::HealthOf(source.level), rounded), bonus));
}

void AddBuildingStats(EntityStats& stats, const StatSource& source,
                      const config::BuildingTemplate& building) {
  const auto addIfAny = [&](std::string_view name, auto value) {
    if (value > 0) stats.push_back(source.NumberStat(name, static_cast<float>(value)));
  };
  // The rate per second is shown per hour, so 0.5 becomes 1800. The cap depends on the rate: a
  // building that produces nothing lists neither.
  if (building.productionResourcePerSec > 0) {
    addIfAny(EntityStatNames::kResourcesPerHour, building.productionResourcePerSec * 3600);
    addIfAny(EntityStatNames::kResourceCap, building.productionResourceCap);
  }
  addIfAny(EntityStatNames::StorageOf(building), building.resourceStorageAmount);
  int64_t slots = 0;
  // The list may hold nulls, which add no slots. A sum of zero is dropped by addIfAny.
  for (const config::ShuttleTemplate* shuttle : building.providesShuttles()) {
    if (shuttle) slots += shuttle->numSlots;
  }
  addIfAny(EntityStatNames::kShuttleSlots, slots);
}

// The factor is applied to the speed here, and its distance from 1 tells Modified the direction:
// 1.2 leaves about 0.2 and marks an increase, while exactly 1 leaves the stat unmarked.
void AddWalkSpeedStat(EntityStats& stats, const StatSource& source) {
  const float factor = source.effects.walkSpeedMulti;
  const float speed = GetSpeed(&source.level) * factor;
  stats.push_back(Modified(source.NumberStat(EntityStatNames::kWalkSpeed, speed), factor - 1));
}

void AddConfiguredStats(EntityStats& stats, const StatSource& source) {
  const EntityTemplate* level = &source.level;
  // A level without configured stats borrows those of its entity's first level, and adds nothing
  // if there is none.
  if (level->stats.empty()) level = GetFirstLevelOfEntity(source.context.Data(), level);
  if (!level) return;
  for (const EntityStat& stat : level->stats) {
    // Compares top names only, so a configured stat is still added when its namesake is a sub-stat
    // of another.
    if (!FindWithoutSubStats(stats, stat.name)) stats.push_back(stat);
  }
}

// ---- A line ----

struct LineEnds {
  const EntityTemplate* first = nullptr;
  const EntityTemplate* last = nullptr;
};

// A level that is neither a troop nor a building with an upgrade path gets two nulls.
// GenerateStats turns these into empty lists, so that `min` and `max` stay unset.
LineEnds EndsOfLine(const GameData& data, const EntityTemplate* level) {
  if (const auto* troop = veskel::As<config::TroopTemplate>(level)) {
    const config::TroopUpgradePath* line = troop->troopUpgradePath();
    return {GetTroopLevel(data, line, 1), GetMaxTroopLevel(data, line)};
  }
  const auto* building = veskel::As<config::BuildingTemplate>(level);
  const config::BuildingUpgradePath* line = building ? building->buildingUpgradePath() : nullptr;
  if (!line) return {};
  return {GetBuildingLevel(data, *line, 1), GetMaxBuildingLevel(data, *line)};
}

// Replaces the number alone; a word in `textValue` stays that of the last level.
void RaiseToCeiling(EntityStat& max, const GameFeatures& tunables) {
  if (max.name == EntityStatNames::kRange) max.value = tunables.StatDisplay_MaxRange;
  if (max.name == EntityStatNames::kCastSpeed) max.value = tunables.StatDisplay_MaxAttackSpeed;
  if (max.name == EntityStatNames::kWalkSpeed) max.value = tunables.StatDisplay_MaxWalkSpeed;
}

}  // namespace

EntityStats GenerateStats(const ModelContext& context, const EntityTemplate* level,
                          const EntityStatSettings& settings) {
  if (!level) return {};
  const StatSource source(context, *level, settings);
  EntityStats stats;
  AddHealthStat(stats, source);
  AddDamageStats(stats, source);
  if (const auto* building = veskel::As<config::BuildingTemplate>(level)) {
    AddBuildingStats(stats, source, *building);
  }
  if (veskel::As<config::TroopTemplate>(level)) AddWalkSpeedStat(stats, source);
  AddConfiguredStats(stats, source);
  return stats;
}

std::vector<EntityStatWithMinMax> GenerateStatsWithMinMaxLevels(
    const ModelContext& context, const EntityTemplate* level,
    std::span<const std::string> statNames, const EntityStatSettings& settings) {
  const LineEnds ends = EndsOfLine(context.Data(), level);
  const EntityStats lowest = GenerateStats(context, ends.first, settings);
  const EntityStats highest = GenerateStats(context, ends.last, settings);

  std::vector<EntityStatWithMinMax> entries;
  for (const EntityStat& stat : GenerateStats(context, level, settings)) {
    if (!statNames.empty() && !Contains(statNames, stat.name)) continue;
    EntityStatWithMinMax& entry = entries.emplace_back();
    entry.current = stat;
    if (const EntityStat* min = FindWithoutSubStats(lowest, stat.name)) entry.min = *min;
    if (const EntityStat* max = FindWithoutSubStats(highest, stat.name)) entry.max = *max;
    // Compares with the last level's own value before that is replaced. A range of 6 that is also
    // 6 at the last level gets the ceiling as its max, while one of 4 keeps 6. The test for above
    // zero keeps out stats in words, whose value is -1.
    if (entry.max && stat.value > 0 && stat.value >= entry.max->value) {
      RaiseToCeiling(*entry.max, context.features);
    }
  }
  return entries;
}

// Searches a stat's sub-stats before the next stat. The result points into `stats`, so it must not
// be used once that list changes or is gone.
const EntityStat* FindStat(const EntityStats& stats, std::string_view name) {
  for (const EntityStat& stat : stats) {
    if (stat.name == name) return &stat;
    if (const EntityStat* below = FindStat(stat.subStats, name)) return below;
  }
  return nullptr;
}

// Builds a second list because inserting into the one being walked would invalidate the loop. Each
// stat also keeps its `subStats`, so a second call would add the copies again.
void UnrollSubStats(EntityStats& stats) {
  EntityStats unrolled;
  for (const EntityStat& stat : stats) {
    unrolled.push_back(stat);
    unrolled.insert(unrolled.end(), stat.subStats.begin(), stat.subStats.end());
  }
  stats = std::move(unrolled);
}

}  // namespace vorn

/*
 * Turns stats into the text that a player reads. GetLocalisedValue writes one value with its unit
 * and colour, GenerateDiffValueString puts the change to the next level behind it, and
 * CombinedStatsString makes one line per stat of such texts. GetTooltipString unrolls a stat into
 * its sub-stats and hands them to CombinedStatsString. Nothing is kept between calls.
 */
#include "ui/stats/stat_texts.h"

#include "foundation/math/rounding.h"
#include "foundation/text/lang.h"
#include "foundation/text/letter_case.h"
#include "foundation/text/number_text.h"
#include "ui/stats/entity_stat_names.h"

namespace vorn {
namespace {

using config::EntityStat;

constexpr float kProductionWithDecimalsBelow = 10;  // [1/h]

std::string WithUnitAndColour(const EntityStat& stat, std::string text) {
  using Kind = config::EffectModificationType;
  const std::string unit = "stat-value-" + ToLower(Name(stat.type));
  // A type without a unit text of its own keeps the bare number.
  if (Lang::HasTran(unit)) text = Lang::Tran(unit, {{"Value", text}});
  if (stat.effectModification == Kind::NoModification) return text;
  return (stat.effectModification == Kind::Increased ? "[00FF00]" : "[FF0000]") + text + "[-]";
}

EntityStats WithItsSubStats(const EntityStat* stat) {
  if (!stat) return {};
  EntityStats stats{*stat};
  UnrollSubStats(stats);
  return stats;
}

}  // namespace

std::string GetLocalisedName(const EntityStat& stat) {
  return Lang::Tran(stat.name);
}

std::string GetLocalisedValue(const EntityStat& stat, StatFormat format) {
  // A negative value marks a text that is shown as it stands; otherwise the text is a key to
  // translate.
  if (!stat.textValue.empty()) return stat.value < 0 ? stat.textValue : Lang::Tran(stat.textValue);
  const float value = format.round ? static_cast<float>(RoundToEven(stat.value)) : stat.value;
  std::string text = AddCommasToFloat(value, format.decimals);
  // Compared after rounding: 14.6 up to 15 reads "15", not "15 - 15". A maxValue of 0 means that
  // there is no range.
  if (stat.maxValue != 0 && stat.maxValue != value) {
    text += " - " + AddCommasToFloat(stat.maxValue, format.decimals);
  }
  return WithUnitAndColour(stat, std::move(text));
}

int GetDecimalPlaces(const EntityStat* stat) {
  if (!stat) return 0;
  // So 2.5 per hour keeps its decimals, while from 10 on they are dropped.
  const bool isTrickle = stat->name == EntityStatNames::kResourcesPerHour &&
                         stat->value < kProductionWithDecimalsBelow;
  return isTrickle || stat->name == EntityStatNames::kDuration ? 2 : 0;
}

std::string GenerateDiffValueString(const EntityStat* stat, const EntityStat* next) {
  const std::string base = stat ? GetLocalisedValue(*stat) : "";
  if (!next) return base;
  // A missing stat counts as 0, so a new one shows its whole value as the change.
  const float change = next->value - (stat ? stat->value : 0);
  const float maxChange = next->maxValue - (stat ? stat->maxValue : 0);
  if (change == 0) return base;

  // A range gets one number: from 10 - 20 to 12 - 24 the ends rise by 2 and 4, which reads +3.
  const float mean = maxChange == 0 ? change : (change + maxChange) / 2;
  const char* opening = change > 0 ? " [F9D385]+" : next->lessIsBetter ? " [F9D385]" : " [FF0000]";
  return base + opening + WithUnitAndColour(*next, AddCommasToFloat(mean, 2)) + "[-]";
}

std::string CombinedStatsString(const EntityStats& stats, const EntityStats& nextStats) {
  std::string lines;
  for (const EntityStat& stat : stats) {
    const EntityStat* next = FindStat(nextStats, stat.name);
    if (!next && !nextStats.empty()) continue;
    if (!lines.empty()) lines += '\n';
    lines += GetLocalisedName(stat) + ": " + GenerateDiffValueString(&stat, next);
  }
  return lines;
}

std::string GetTooltipString(const EntityStat* stat, const EntityStat* next) {
  if (!stat) return {};
  if (!stat->tooltip.empty() || stat->subStats.empty()) return stat->tooltip;
  // Without a next stat its list is empty, so that no line is left out.
  return CombinedStatsString(WithItsSubStats(stat), WithItsSubStats(next));
}

std::vector<std::string> GetChangedStatNames(const EntityStats& stats,
                                             const EntityStats& nextStats) {
  std::vector<std::string> names;
  for (const EntityStat& next : nextStats) {
    const EntityStat* stat = FindStat(stats, next.name);
    // The texts are compared, so a difference too small for the default format is no change.
    if (!stat || GetLocalisedValue(*stat) != GetLocalisedValue(next)) names.push_back(next.name);
  }
  return names;
}

}  // namespace vorn

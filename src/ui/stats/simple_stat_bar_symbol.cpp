/*
 * Writes a stat as two labels and an arrow. StatRow fills the heading and then calls ShowLevel or
 * ShowUpgrade; these set both labels first and then decide whether the arrow and the second label
 * are seen. The public setters do the same work for a screen that fills the row itself.
 */
#include "ui/stats/simple_stat_bar_symbol.h"

#include <cmath>

#include "engine/scene/scene_object_utils.h"
#include "engine/templates/settings.h"
#include "engine/widgets/text/label.h"
#include "foundation/text/number_text.h"
#include "ui/labels/populate_util.h"
#include "ui/stats/stat_texts.h"

namespace vorn {
namespace {

constexpr float kNegligibleStat = 0.001f;

}  // namespace

void SimpleStatBarSymbol::Declare(Settings& settings) {
  StatRow::Declare(settings);
  settings.Add("valueLabel", valueLabel_);
  settings.Add("arrow", arrow_);
  settings.Add("secondaryValueLabel", secondaryValueLabel_);
}

// A stat from TextStat has the value -1, so this turns away words as well as zeroes.
bool SimpleStatBarSymbol::CanShow(const config::EntityStat& max) const {
  return max.value > 0;
}

void SimpleStatBarSymbol::SetValue(float value, int decimals) {
  SetValueString(AddCommasToFloat(value, decimals));
}

void SimpleStatBarSymbol::SetSecondaryValue(float value, int decimals) {
  SetSecondaryValueString(AddCommasToFloat(value, decimals));
}

void SimpleStatBarSymbol::SetValueString(std::string text) {
  PopulateUtil::Populate(valueLabel_, std::move(text));
}

void SimpleStatBarSymbol::SetSecondaryValueString(std::string text) {
  PopulateUtil::Populate(secondaryValueLabel_, std::move(text));
}

void SimpleStatBarSymbol::SetNextValueVisibility(bool visible) {
  SceneObjectUtils::SetActiveIfExists(arrow_, visible);
  SceneObjectUtils::SetActiveIfExists(secondaryValueLabel_, visible);
}

// From nothing to this level.
void SimpleStatBarSymbol::ShowLevel(const config::EntityStat* stat, const config::EntityStat& max) {
  // The level's own figure goes into the second label, behind a 0 in the first.
  SetValue(0);
  SetSecondaryValue(stat ? stat->value : 0, GetDecimalPlaces(stat));
  SetNextValueVisibility(!stat || max.value >= kNegligibleStat);
}

void SimpleStatBarSymbol::ShowUpgrade(const config::EntityStat* stat,
                                      const config::EntityStat* next,
                                      const config::EntityStat& max) {
  // Both figures take the decimals of the current stat, so that they can be compared.
  const StatFormat format{.decimals = GetDecimalPlaces(stat)};
  SetValueString(stat ? GetLocalisedValue(*stat, format) : "");
  SetSecondaryValueString(next ? GetLocalisedValue(*next, format) : "");
  // Measured against the top level, not the next: a stat that pauses for one level but grows later
  // keeps its arrow. At 12 of 12.0005 the gap is negligible and the arrow goes.
  SetNextValueVisibility(!stat || std::abs(stat->value - max.value) >= kNegligibleStat);
}

REGISTER_COMPONENT(SimpleStatBarSymbol);

}  // namespace vorn

/*
 * Shows a stat as a label and a bar with two values, the present one and a second that it can grow
 * to. ShowLevel and ShowUpgrade write the label and leave the bar to Fill, which does nothing
 * where the template has no bar.
 */
#include "ui/stats/stat_bar_symbol.h"

#include "engine/templates/settings.h"
#include "engine/widgets/text/label.h"
#include "ui/bars/bar_symbol.h"
#include "ui/labels/populate_util.h"
#include "ui/stats/stat_texts.h"

namespace vorn {
namespace {

constexpr float kStatGrowthSeconds = 0.75f;

}  // namespace

void StatBarSymbol::Declare(Settings& settings) {
  StatRow::Declare(settings);
  settings.Add("bar", bar_);
  settings.Add("valueLabel", valueLabel_);
  settings.Add("decimals", decimals_);
}

void StatBarSymbol::SetBar(float value, float max) {
  Fill(0, value, max);
}

// Grows towards the secondary value that the bar already holds, so the row has to be filled first.
void StatBarSymbol::AnimateToNextStat() {
  if (bar_) bar_->AnimateValue(bar_->SecondaryValue(), kStatGrowthSeconds);
}

void StatBarSymbol::ShowLevel(const config::EntityStat* stat, const config::EntityStat& max) {
  PopulateUtil::Populate(valueLabel_,
                         stat ? GetLocalisedValue(*stat, {.decimals = decimals_}) : "");
  // The level's figure is the secondary value over a main value of 0: 30 of 120 gives a quarter of
  // growth.
  Fill(0, stat ? stat->value : 0, max.value);
}

void StatBarSymbol::ShowUpgrade(const config::EntityStat* stat, const config::EntityStat* next,
                                const config::EntityStat& max) {
  PopulateUtil::Populate(valueLabel_, GenerateDiffValueString(stat, next));
  const float value = stat ? stat->value : 0;
  // Without a next stat both values are equal, so the bar promises no growth.
  Fill(value, next ? next->value : value, max.value);
}

void StatBarSymbol::Fill(float value, float nextValue, float max) {
  if (!bar_) return;
  bar_->Object().SetActive(max > 0);  // a word has no length
  bar_->SetValue(value, max);
  bar_->SetSecondaryValue(nextValue);
}

REGISTER_COMPONENT(StatBarSymbol);

}  // namespace vorn

/*
 * Turns a combiner's records into short texts for the screens. The functions keep no state, and
 * percentages take two steps, first a whole number and then its text, so that a caller can animate
 * the number in between.
 */
#include "screens/army/combiners/combiner_texts.h"

#include <chrono>
#include <cmath>

#include "foundation/text/lang.h"
#include "foundation/text/number_text.h"
#include "foundation/time/time_span_text.h"
#include "model/army/combiners/combiner.h"
#include "records/config/entity.h"

namespace vorn {

std::string CombinerTexts::GetPower(const Combiner& combiner) {
  const config::CombinerLevelTemplate* level = combiner.LevelTemplate();
  // A combiner without a level template has a power of 0.
  const std::string power = AddCommasToNumber(level ? level->offensivePower : 0);
  return Lang::Tran("power-n", {{"Power", power}}, "Power [Power]");
}

int32_t CombinerTexts::GetDamagePercent(const config::CombinerLevelTemplate& level) {
  // Rounded, not cut off: 1.1 gives 110, even if the product lands just below it.
  return static_cast<int32_t>(std::lround(level.damageMultiplier * 100));
}

std::string CombinerTexts::InPercent(int32_t number) {
  return Lang::Tran("percent", {{"Percent", std::to_string(number)}}, "[Percent]%");
}

std::string CombinerTexts::GetDuration(const config::CombinerActivationTemplate& activation) {
  return CreateDurationString(std::chrono::seconds(activation.durationInSeconds));
}

}  // namespace vorn

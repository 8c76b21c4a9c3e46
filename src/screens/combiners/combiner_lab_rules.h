// What the two panels of the combiner lab have in common: only one combiner is raised at a time,
// and a time that runs can be skipped for premium currency.
#pragma once

#include <cstdint>
#include <optional>
#include <string>

#include "foundation/time/date_time.h"
#include "model/requirements/base_predicate.h"
#include "records/config/values.h"
#include "records/forward.h"

namespace vorn {

class Combiner;

namespace CombinerLab {

std::string GetPowerText(const Combiner& combiner);  // "Power 310"
// Of what a new combiner deals.
int32_t GetDamagePercent(const config::CombinerLevelTemplate& level);
std::string InPercent(int32_t number);  // "110%"

// What the user's lab asks for an activation; null without such a lab.
const config::CombinerActivationTemplate* FindActivation();
std::string GetDurationText(const config::CombinerActivationTemplate& activation);  // "2h"

bool HasDueStep(Combiner& combiner);  // its time is over
// Completes it. That costs nothing.
void FinishDueStep(const Combiner& combiner);

// Never met, and says who: another combiner is being raised. Null if there is none.
PredicatePtr FindOtherUpgrade(const Combiner& combiner);

config::Resource SkipTimeCost(DateTime finishAt);
// Has the player agree to that price. `skip` is only called if it is still the same step that runs.
void SkipTime(const Combiner& combiner, std::optional<DateTime> (*finishAt)(const Combiner&),
              void (*skip)(const Combiner&));

}  // namespace CombinerLab
}  // namespace vorn

// What the two panels of the combiner lab have in common: only one combiner is raised at a time,
// and a time that runs can be skipped for premium currency.
#pragma once

#include <cstdint>
#include <functional>
#include <optional>
#include <string>

#include "foundation/time/date_time.h"
#include "model/requirements/base_predicate.h"
#include "records/config/values.h"
#include "records/forward.h"

namespace vorn {

class Combiner;

namespace CombinerLab {

// Completes the step whose time is over. That costs nothing.
void FinishDueStep(const Combiner& combiner);

// Never met, and says who: another combiner is being raised. Null if there is none.
PredicatePtr FindOtherUpgrade(const Combiner& combiner);

// How long it takes to raise one who is ready: he can't fight meanwhile, even if he is active.
std::string DescribeTimeAway(const std::string& time);
// Asks first if he is active, for that time runs on.
void SendAway(const Combiner& combiner, std::function<void()> go);

config::Resource SkipTimeCost(DateTime finishAt);
// Has the player agree to that price. `skip` is only called if it is still the same step that runs.
void SkipTime(const Combiner& combiner, std::optional<DateTime> (*finishAt)(const Combiner&),
              void (*skip)(const Combiner&));

}  // namespace CombinerLab
}  // namespace vorn

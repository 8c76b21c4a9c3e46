// A result as a client reported it, beside the one that the simulation got.
#pragma once

#include <string>

#include "records/forward.h"

namespace vorn {

// In the winner, in each resource that the client says was raided, and in the log.
bool ResultsAgree(const model::BattleResultTO& reported, const model::BattleResultTO& simulated);

// A line for each figure, with tabs between its name and both values.
std::string TabulateResults(const model::BattleResultTO& reported,
                            const model::BattleResultTO& simulated);

}  // namespace vorn

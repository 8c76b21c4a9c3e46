// A script sets one of the player's switches. The server is told of a change, and the scripts that
// are to run are chosen anew.
#pragma once

#include "records/forward.h"

namespace vorn::SetSwitchActionRunner {

void Run(const config::SetSwitchAction& action);

}  // namespace vorn::SetSwitchActionRunner

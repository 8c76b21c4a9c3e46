// The player picks a faction, and later confirms it or swaps it for the other one.
#pragma once

#include "records/forward.h"

namespace vorn {

class OnlineState;

namespace SelectFactionCommand {
void CreateAndEnqueue(OnlineState& online, const config::FactionConfig& faction);
}

// `faction` is the one that he ends with. False, and nothing queued, before he has picked any.
namespace ConfirmFactionCommand {
bool CreateAndEnqueue(OnlineState& online, const config::FactionConfig& faction);
}

}  // namespace vorn

// Scripted steps of the game can wait for the player to select a certain building.
#pragma once

#include "records/forward.h"

namespace vorn {

// Whether the selected building, described as a selector of its own, is one that `selector` wants.
// No selection matches no selector, and nothing else.
bool MatchesClientContext(const config::BuildingSelector* selector,
                          const config::BuildingSelector* clientContextSelector);

}  // namespace vorn

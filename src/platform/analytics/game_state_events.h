// The analytics events that tell how things stand, and not what has happened.
#pragma once

#include <span>

#include "records/forward.h"

namespace vorn::GameStateEvents {

// Once in each login: starts the analytics, and reports the device, the cores and the combiners.
void StartSession();
void PowerCoreBuildingEvents();  // when its first world is loaded

// For the choice of a squad. Null entries are skipped.
void ReportTroopsAvailable(std::span<const config::TroopTemplate* const> troops);

}  // namespace vorn::GameStateEvents

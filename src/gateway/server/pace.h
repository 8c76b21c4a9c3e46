// For testers, who can't wait for days: contests and events that pass so many times as fast.
#pragma once

#include <cstdint>

#include "records/forward.h"

namespace vorn {

// Each becomes a version of its own, unless the pace is 1.
void Hasten(config::GameConfig& game, int32_t pace);      // the stages of its contests
void Hasten(liveconfig::LiveConfig& live, int32_t pace);  // its events, from the publication on

}  // namespace vorn

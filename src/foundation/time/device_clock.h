// The device's own clock. It may be wrong, and the player may set it: what the game grants or
// refuses by the time goes by ServerTime.
#pragma once

#include "foundation/time/date_time.h"

namespace vorn::DeviceClock {

DateTime Now();

// For tests: `now` takes the place of the clock; nullptr gives it back.
void Replace(DateTime (*now)());

}  // namespace vorn::DeviceClock

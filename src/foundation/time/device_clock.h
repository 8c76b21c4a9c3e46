// The device's clock, as it was set at the program's start: setting it during play moves no timer.
// It may be wrong all the same, so what the game grants or refuses by the time goes by ServerTime.
#pragma once

#include "foundation/time/date_time.h"

namespace vorn::DeviceClock {

DateTime Now();

// For tests: `now` takes the place of the clock; nullptr gives it back.
void Replace(DateTime (*now)());

}  // namespace vorn::DeviceClock

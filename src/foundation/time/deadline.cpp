/*
 * Restarts Check's countdown, then reads the clock and throws if time is up.
 */
#include "foundation/time/deadline.h"

namespace vorn {

void Deadline::CheckNow() {
  checksUntilLook_ = kChecksPerLook;
  if (at_ != Clock::time_point::max() && Clock::now() >= at_) throw DeadlinePassed();
}

}  // namespace vorn

// Stands in for the device's clock while it lives, and moves only when the test says so.
#pragma once

#include "foundation/time/device_clock.h"

namespace vorn {

class ManualClock {
 public:
  explicit ManualClock(DateTime start) {
    now_ = start;
    DeviceClock::Replace([] { return now_; });
  }
  ~ManualClock() { DeviceClock::Replace(nullptr); }
  ManualClock(const ManualClock&) = delete;
  ManualClock& operator=(const ManualClock&) = delete;

  void Advance(TimeSpan span) { now_ += span; }

 private:
  inline static DateTime now_;
};

}  // namespace vorn

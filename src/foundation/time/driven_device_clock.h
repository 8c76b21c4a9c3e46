// Takes the place of the device's clock, and so of the server's, for as long as it lives.
#pragma once

#include <atomic>

#include "foundation/time/device_clock.h"
#include "foundation/time/server_time.h"

namespace vorn {

class DrivenDeviceClock {
 public:
  DrivenDeviceClock() {
    nowMs_ = 1'700'000'000'000;
    DeviceClock::Replace([] { return DateTime(TimeSpan(nowMs_.load())); });
    ServerTime::Instance().SetCurrentTime(nowMs_);
  }
  ~DrivenDeviceClock() {
    ServerTime::Instance().SetCurrentTime(nowMs_);  // without an offset
    DeviceClock::Replace(nullptr);
  }
  DrivenDeviceClock(const DrivenDeviceClock&) = delete;
  DrivenDeviceClock& operator=(const DrivenDeviceClock&) = delete;

  void Advance(TimeSpan span) { nowMs_ += span.count(); }

 private:
  static inline std::atomic<int64_t> nowMs_;  // a connection's threads read it too
};

}  // namespace vorn

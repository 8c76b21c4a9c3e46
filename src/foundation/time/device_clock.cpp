/*
 * Tells the time as a fixed moment of boot plus the time since then, through a function pointer
 * that Replace can swap.
 */
#include "foundation/time/device_clock.h"

#include <time.h>

#include <atomic>

namespace vorn::DeviceClock {
namespace {

// steady_clock would leave out the time for which the machine sleeps.
TimeSpan SinceBoot() {
  timespec time{};
  ::clock_gettime(CLOCK_BOOTTIME, &time);
  return std::chrono::floor<TimeSpan>(std::chrono::seconds(time.tv_sec) +
                                      std::chrono::nanoseconds(time.tv_nsec));
}

DateTime SystemNow() {
  // Computed once, at the first call, so later changes to the system clock do not reach the
  // result.
  static const DateTime boot =
      std::chrono::floor<TimeSpan>(std::chrono::system_clock::now()) - SinceBoot();
  return boot + SinceBoot();
}

std::atomic<DateTime (*)()> clock = SystemNow;

}  // namespace

DateTime Now() {
  return clock.load(std::memory_order_relaxed)();
}

void Replace(DateTime (*now)()) {
  clock = now ? now : SystemNow;
}

}  // namespace vorn::DeviceClock

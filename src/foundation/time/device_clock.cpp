#include "foundation/time/device_clock.h"

#include <atomic>

namespace vorn::DeviceClock {
namespace {

DateTime SystemNow() {
  return std::chrono::floor<TimeSpan>(std::chrono::system_clock::now());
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

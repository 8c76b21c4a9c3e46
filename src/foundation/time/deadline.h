// Ends work that takes too long, from within: its loops call Check, which is nearly free because it
// looks at the clock only now and then.
#pragma once

#include <chrono>
#include <cstdint>
#include <stdexcept>

namespace vorn {

class DeadlinePassed : public std::runtime_error {
 public:
  DeadlinePassed() : std::runtime_error("The time limit was reached.") {}
};

class Deadline {
 public:
  using Clock = std::chrono::steady_clock;

  Deadline() = default;  // never
  explicit Deadline(Clock::duration fromNow) : at_(Clock::now() + fromNow) {}

  // Both throw DeadlinePassed.
  void Check() {
    if (--checksUntilLook_ == 0) [[unlikely]]
      CheckNow();
  }
  void CheckNow();

 private:
  static constexpr uint32_t kChecksPerLook = 64;

  Clock::time_point at_ = Clock::time_point::max();
  uint32_t checksUntilLook_ = kChecksPerLook;
};

}  // namespace vorn

// How long the looping sound of a burst of shots goes on: until half a second after the last one
// that is expected. That is real time, as a sound's is.
#pragma once

#include <cstddef>

namespace vorn {

class AbilityViewBurst {
 public:
  static constexpr double kSpinDownSeconds = 0.5;

  explicit AbilityViewBurst(size_t shotsExpected) : shotsLeft_(shotsExpected) {}

  void ShotFired(double now) {
    if (shotsLeft_ == 0) return;
    --shotsLeft_;
    finishLoop_ = now + kSpinDownSeconds;
  }
  void Cancelled() { shotsLeft_ = 0; }
  bool ShouldFinishLoop(double now) const { return now > finishLoop_; }

 private:
  size_t shotsLeft_;
  double finishLoop_ = -1;  // [s]
};

}  // namespace vorn

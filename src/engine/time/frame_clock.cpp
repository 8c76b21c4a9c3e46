/*
 * Measures each frame against the one before and turns its capped, scaled time into fixed steps,
 * carrying the remainder over.
 */
#include "engine/time/frame_clock.h"

#include <algorithm>
#include <utility>

namespace vorn {

FrameClock::FrameClock(Now now) : now_(std::move(now)), start_(now_()), frameStart_(start_) {}

int FrameClock::NextFrame() {
  const auto last = std::exchange(frameStart_, now_());
  unscaledDeltaTime_ = std::chrono::duration<float>(frameStart_ - last).count();
  deltaTime_ = std::min(unscaledDeltaTime_, maximumDeltaTime) * timeScale;

  int steps = 0;
  // With the default settings a 0.25 s frame counts as 0.2 s and gives two steps.
  for (sinceStep_ += deltaTime_; sinceStep_ >= fixedDeltaTime; sinceStep_ -= fixedDeltaTime) {
    ++steps;
  }
  return steps;
}

}  // namespace vorn

/*
 * Measures real time by frame and lets game time follow it, capped and scaled, with fixed steps
 * catching up behind. Call NextFrame() first, then NextFixedStep() until it gives false, since
 * that last call also turns DeltaTime() and Time() back to the frame's.
 */
#include "system/time/frame_clock.h"

#include <algorithm>
#include <utility>

namespace vorn {

FrameClock::FrameClock(Now now) : now_(std::move(now)), start_(now_()), frameStart_(start_) {}

void FrameClock::NextFrame() {
  const auto last = std::exchange(frameStart_, now_());
  unscaledDeltaTime_ = std::chrono::duration<float>(frameStart_ - last).count();
  // The cap comes before the scale: at a timeScale of 0.5, a frame of 0.5 s counts as 0.2 * 0.5 =
  // 0.1 s.
  deltaTime_ = std::min(unscaledDeltaTime_, maximumDeltaTime) * timeScale;
  time_ += deltaTime_;
  ++frameNumber_;
}

void FrameClock::SkipPause() {
  const auto now = now_();
  // Moving the start by the same amount keeps UnscaledTime() where it was, and the next delta
  // begins from now.
  start_ += now - std::exchange(frameStart_, now);
}

bool FrameClock::NextFixedStep() {
  inFixedStep_ = fixedDeltaTime > 0 && fixedTime_ + fixedDeltaTime <= time_;
  if (inFixedStep_) fixedTime_ += fixedDeltaTime;
  return inFixedStep_;
}

}  // namespace vorn

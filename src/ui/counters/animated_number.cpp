/*
 * Keeps the number on show and calls the owner's draw function as it changes, at once or step by
 * step through a tween.
 */
#include "ui/counters/animated_number.h"

#include <utility>

namespace vorn {

void AnimatedNumber::Set(int32_t value) {
  Stop();
  shown_ = value;
  draw_();
}

Tween AnimatedNumber::CountTo(int32_t value, float seconds, Ease ease) {
  Stop();
  const auto get = [this](Tracked&) { return shown_; };
  const auto set = [this](Tracked&, int32_t next) {
    // A slow count gives the same whole number for many frames, and those need no new text.
    if (std::exchange(shown_, next) != next) draw_();
  };
  count_ = TweenTo(owner_, get, set, value, seconds).With(ease);
  return count_;
}

}  // namespace vorn

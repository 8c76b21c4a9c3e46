// A whole number that can count its way to a new value. A member of whatever draws it.
#pragma once

#include <cstdint>
#include <functional>

#include "engine/tweens/tween.h"

namespace vorn {

enum class Animated : bool { kNo, kYes };

class AnimatedNumber {
 public:
  // `draw` is called after each change, until the owner is destroyed.
  AnimatedNumber(Tracked& owner, std::function<void()> draw)
      : owner_(owner), draw_(std::move(draw)) {}
  AnimatedNumber(const AnimatedNumber&) = delete;
  AnimatedNumber& operator=(const AnimatedNumber&) = delete;

  int32_t Shown() const { return shown_; }

  // Each ends the count that is under way.
  void Set(int32_t value);
  Tween CountTo(int32_t value, float seconds, Ease ease = Ease::kOutQuad);
  void Stop() { count_.Kill(); }

 private:
  Tracked& owner_;
  std::function<void()> draw_;
  int32_t shown_ = 0;
  Tween count_;
};

}  // namespace vorn

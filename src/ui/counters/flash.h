// Takes a property to a peak, holds it there, and lets it go back.
#pragma once

#include "engine/tweens/tween.h"

namespace vorn {

struct Flash {
  // A later flash hides what is left of an earlier one.
  template <class Target, class Get, class Set, class Value>
  void Play(Target& target, Get get, Set set, Value peak, Value rest) const {
    const auto step = [&](Value end, float seconds) -> Tween {
      return TweenTo(target, get, set, end, seconds).With(Ease::kOutBack);
    };
    const Tween in = step(peak, inSeconds);
    const Tween hold = step(peak, holdSeconds).After(in);
    step(rest, outSeconds).After(hold);
  }

  float inSeconds, holdSeconds, outSeconds;
};

}  // namespace vorn

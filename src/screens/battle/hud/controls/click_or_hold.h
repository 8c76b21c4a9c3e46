// Tells a click from a hold, for a button that answers both.
#pragma once

#include "engine/scene/scene.h"

namespace vorn {

class ClickOrHold {
 public:
  void Press() { pressedAt_ = SceneClock().UnscaledTime(); }
  bool IsClick() const {
    return SceneClock().UnscaledTime() - pressedAt_ < kLongestClick;
  }  // so far

 private:
  static constexpr double kLongestClick = 0.35;  // [s]

  double pressedAt_ = 0;
};

}  // namespace vorn

// A tap on the battlefield. Unlike elsewhere in the world, a long press is none.
#pragma once

#include "screens/shared/hud/world_tap.h"

namespace vorn {

class GameFeatures;

class GroundTap {
 public:
  // Once in each frame. True in the one in which a tap ends.
  bool Read(const GameFeatures& tunables);
  void Forget() { tap_.Cancel(); }

 private:
  WorldTap tap_;
  // [s] until the last frame in which the finger was still down. A battle that runs faster leaves
  // no less time for a tap.
  float held_ = 0;
};

}  // namespace vorn

// Tells a tap on the battlefield from a drag, and from a long press.
#pragma once

#include <optional>

#include "foundation/math/vector2.h"

namespace vorn {

class GameFeatures;

class GroundTap {
 public:
  // Once in each frame. True in the one in which a tap ends.
  bool Read(const GameFeatures& tunables);
  void Forget() { press_.reset(); }

 private:
  struct Press {
    Vector2 pixel;
    // [s] until the last frame in which it was still down. A battle that runs faster leaves no less
    // time for a tap.
    float held = 0;
  };
  std::optional<Press> press_;  // one that began on the battlefield
};

}  // namespace vorn

// Tells a tap on the world from a drag, a pinch and a touch on the interface.
#pragma once

#include <optional>

#include "foundation/math/vector2.h"

namespace vorn {

class WorldTap {
 public:
  static constexpr float kSlackPixels = 20;  // by which the finger may move

  // Once a frame. Gives the screen point in the frame in which a tap ends.
  std::optional<Vector2> Read(float slackPixels = kSlackPixels);
  void Cancel() { pressedAt_.reset(); }  // the press under way is no tap

 private:
  std::optional<Vector2> pressedAt_;
};

}  // namespace vorn

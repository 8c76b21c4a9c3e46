// The scene's service that knows how large the picture is. A window keeps it up to date; without
// one it is what a test or a tool says.
#pragma once

#include "foundation/collections/event.h"
#include "foundation/math/vector2.h"

namespace vorn {

class Screen {
 public:
  // [pixels] at least 1
  int Width() const { return width_; }
  int Height() const { return height_; }
  Vector2 Size() const { return {static_cast<float>(width_), static_cast<float>(height_)}; }

  void Resize(int width, int height);
  Event<> resized;

 private:
  int width_ = 1280;
  int height_ = 720;
};

}  // namespace vorn

// The scene's service that knows how large the picture is. A window keeps it up to date; without
// one it is what a test or a tool says.
#pragma once

#include <algorithm>
#include <optional>

#include "foundation/collections/event.h"
#include "foundation/math/vector2.h"

namespace vorn {

class Screen {
 public:
  // [pixels] at least 1
  int Width() const { return std::max(width_ / Coarseness(), 1); }
  int Height() const { return height_ / Coarseness(); }
  Vector2 Size() const { return {static_cast<float>(Width()), static_cast<float>(Height())}; }

  void Resize(int width, int height);
  Event<> resized;
  std::optional<Vector2> inches;  // if the display tells

  // A window that is at least twice as high is drawn in coarser pixels, and stretched. 0: never.
  void SetHeightCap(int pixels);
  int Coarseness() const { return heightCap_ > 0 ? std::max(height_ / heightCap_, 1) : 1; }

 private:
  int heightCap_ = 0;
  int width_ = 1280;
  int height_ = 720;
};

}  // namespace vorn

/*
 * Sets the window's size or the height cap, and raises `resized` only when Size(), counted in
 * coarse pixels, has changed.
 */
#include "engine/drawing/screen.h"

#include <algorithm>

namespace vorn {

void Screen::Resize(int width, int height) {
  const Vector2 before = Size();
  width_ = std::max(width, 1);
  height_ = std::max(height, 1);
  if (Size() != before) resized.Raise();
}

void Screen::SetHeightCap(int pixels) {
  const Vector2 before = Size();
  heightCap_ = pixels;
  if (Size() != before) resized.Raise();
}

}  // namespace vorn

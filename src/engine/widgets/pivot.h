// The nine points of a rectangle, and the margins round one.
#pragma once

#include <string_view>

#include "foundation/math/rect.h"

namespace vorn {

enum class Pivot {
  kTopLeft,
  kTop,
  kTopRight,
  kLeft,
  kCenter,
  kRight,
  kBottomLeft,
  kBottom,
  kBottomRight
};
constexpr std::string_view NamesOf(Pivot) {
  return "topLeft top topRight left center right bottomLeft bottom bottomRight";
}

// From (0, 0) at the bottom left to (1, 1) at the top right.
constexpr Vector2 FractionOf(Pivot pivot) {
  const int column = static_cast<int>(pivot) % 3, row = static_cast<int>(pivot) / 3;
  return {column * 0.5f, 1 - row * 0.5f};
}

inline Vector2 PointOf(const Rect& rect, Vector2 fraction) {
  return {rect.x + rect.width * fraction.x, rect.y + rect.height * fraction.y};
}

// Written "8" for all sides, "16 8" for the sides and for top and bottom, or "left top right
// bottom".
struct Insets {
  Vector2 Sum() const { return {left + right, top + bottom}; }
  bool operator==(const Insets&) const = default;

  float left = 0, top = 0, right = 0, bottom = 0;
};
void ParseSetting(std::string_view text, Insets& value);

inline Rect Inset(const Rect& rect, const Insets& by) {
  return {rect.x + by.left, rect.y + by.bottom, rect.width - by.Sum().x, rect.height - by.Sum().y};
}

}  // namespace vorn

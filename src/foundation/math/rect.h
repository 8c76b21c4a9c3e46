// A rectangle along the axes, by its corner with the lowest coordinates and its size.
#pragma once

#include <algorithm>

#include "foundation/math/vector2.h"

namespace vorn {

struct Rect {
  static Rect Between(Vector2 min, Vector2 max) {
    return {min.x, min.y, max.x - min.x, max.y - min.y};
  }

  Vector2 Min() const { return {x, y}; }
  Vector2 Max() const { return {x + width, y + height}; }
  Vector2 Size() const { return {width, height}; }
  Vector2 Center() const { return Min() + Size() / 2; }
  bool IsEmpty() const { return width <= 0 || height <= 0; }
  // Its lower edges belong to it, its upper ones don't.
  bool Contains(Vector2 p) const { return p.x >= x && p.y >= y && p.x < Max().x && p.y < Max().y; }

  bool operator==(const Rect&) const = default;

  float x = 0;
  float y = 0;
  float width = 0;
  float height = 0;
};

// Empty if they don't overlap.
inline Rect Intersection(const Rect& a, const Rect& b) {
  return Rect::Between({std::max(a.x, b.x), std::max(a.y, b.y)},
                       {std::min(a.Max().x, b.Max().x), std::min(a.Max().y, b.Max().y)});
}

}  // namespace vorn

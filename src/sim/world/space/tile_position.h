// A tile of the grid. Tile (x, y) covers the ground from x to x + 1 and from y to y + 1.
#pragma once

#include <cstdint>

#include "foundation/math/vector2.h"

namespace vorn {

struct TilePosition {
  int32_t x = 0;
  int32_t y = 0;

  // The point without its fractions. One far off any map stays far off, but safe to add to.
  static TilePosition Truncated(Vector3 point);

  bool operator==(const TilePosition&) const = default;
  TilePosition operator+(TilePosition other) const { return {x + other.x, y + other.y}; }
  TilePosition operator-(TilePosition other) const { return {x - other.x, y - other.y}; }

  Vector2 ToVector2() const { return {static_cast<float>(x), static_cast<float>(y)}; }
  Vector3 ToVector3() const { return vorn::ToVector3(ToVector2()); }
  Vector2 ToCentreVector2() const { return ToVector2() + Vector2{0.5f, 0.5f}; }
  Vector3 ToCentreVector3() const { return vorn::ToVector3(ToCentreVector2()); }
  float GetSqrMagnitude() const { return static_cast<float>(x * x + y * y); }
};

// Each coordinate to a whole number; the nearest is the even one on a tie.
Vector3 Floor(Vector3 point);
Vector3 RoundToTile(Vector3 point);
Vector3 RoundFromTopLeft(Vector3 point);  // down, unless all but at the next; nobody needs it yet

void WriteText(CharArray& out, TilePosition tile);  // "[3, 4]"

}  // namespace vorn

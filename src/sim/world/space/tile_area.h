// A rectangle of tiles, both corners included.
#pragma once

#include <algorithm>
#include <cstdint>
#include <limits>

#include "foundation/math/rounding.h"

namespace vorn {

struct TileArea {
  int32_t minX = 0;
  int32_t minY = 0;
  int32_t maxX = -1;  // empty as it stands
  int32_t maxY = -1;

  // The tiles that the square with that centre and half side touches.
  static TileArea Around(float x, float y, float radius) {
    return {FloorToInt(x - radius), FloorToInt(y - radius), FloorToInt(x + radius),
            FloorToInt(y + radius)};
  }

  // The last column or row before `limit`.
  static int32_t LastBelow(float limit) {
    return std::max(CeilToInt(limit), std::numeric_limits<int32_t>::min() + 1) - 1;
  }

  bool operator==(const TileArea&) const = default;

  bool Contains(int32_t x, int32_t y) const {
    return x >= minX && x <= maxX && y >= minY && y <= maxY;
  }
  TileArea Within(const TileArea& other) const {
    return {std::max(minX, other.minX), std::max(minY, other.minY), std::min(maxX, other.maxX),
            std::min(maxY, other.maxY)};
  }
};

}  // namespace vorn

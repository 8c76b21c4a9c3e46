/*
 * Turns points into whole coordinates by truncating, flooring or rounding, and writes a tile as
 * text.
 */
#include "sim/world/space/tile_position.h"

#include <algorithm>
#include <cmath>

#include "foundation/logging/char_array.h"
#include "foundation/math/rounding.h"

namespace vorn {

TilePosition TilePosition::Truncated(Vector3 point) {
  // Ring searches add to these values, and 2^24 leaves room for that in an int32_t. A coordinate
  // of -0.5 gives 0 here, where Floor() gives -1.
  constexpr int32_t kFarOff = 1 << 24;
  return {std::clamp(TruncateToInt(point.x), -kFarOff, kFarOff),
          std::clamp(TruncateToInt(point.y), -kFarOff, kFarOff)};
}

Vector3 Floor(Vector3 point) {
  return {std::floor(point.x), std::floor(point.y), std::floor(point.z)};
}

Vector3 RoundToTile(Vector3 point) {
  const auto round = [](float coordinate) { return static_cast<float>(RoundToEven(coordinate)); };
  return {round(point.x), round(point.y), round(point.z)};
}

Vector3 RoundFromTopLeft(Vector3 point) {
  // 2.9 becomes 2.41 and so 2; 2.995 becomes 2.505 and so 3.
  return RoundToTile(point - Vector3{0.49f, 0.49f, 0.49f});
}

void WriteText(CharArray& out, TilePosition tile) {
  out.Write('[').WriteRaw(tile.x).Write(", ").WriteRaw(tile.y).Write(']');
}

}  // namespace vorn

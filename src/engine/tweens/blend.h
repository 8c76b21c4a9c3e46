// A value part of the way between two others: exactly the one at 0 and the other at 1, and beyond
// them for a share that is.
#pragma once

#include <cstdint>

#include "foundation/math/quaternion.h"
#include "foundation/math/rect.h"
#include "foundation/math/rounding.h"

namespace vorn {

template <class Value>
Value Blend(const Value& from, const Value& to, float share) {
  return share == 1 ? to : from + (to - from) * share;
}

inline int32_t Blend(int32_t from, int32_t to, float share) {
  return RoundToInt(Blend<double>(from, to, share));
}

inline Rect Blend(const Rect& from, const Rect& to, float share) {
  return Rect::Between(Blend(from.Min(), to.Min(), share), Blend(from.Max(), to.Max(), share));
}

inline Quaternion Blend(Quaternion from, Quaternion to, float share) {
  return Slerp(from, to, share);
}

}  // namespace vorn

// A path that was found: one point in each of its tiles, the first and the last included. It is
// empty when there is none.
#pragma once

#include "foundation/collections/small_vector.h"
#include "foundation/math/vector2.h"

namespace vorn {

using PathPoints = SmallVector<Vector2, 96>;

}  // namespace vorn

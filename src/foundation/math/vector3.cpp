/*
 * Sends a vector's three parts to CharArray, whose header vector3.h needn't include.
 */
#include "foundation/math/vector3.h"

#include "foundation/logging/char_array.h"

namespace vorn {

void WriteText(CharArray& out, Vector3 v) {
  out.WriteVector(v.x, v.y, v.z);
}

}  // namespace vorn

// A position or direction in the world.
#pragma once

namespace vorn {

struct Vector3 {
  float x = 0;
  float y = 0;
  float z = 0;

  bool operator==(const Vector3&) const = default;
};

}  // namespace vorn

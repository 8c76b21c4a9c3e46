// Rays, and the planes and boxes that they hit.
#pragma once

#include <limits>
#include <optional>

#include "foundation/math/matrix4.h"
#include "foundation/math/vector3.h"

namespace vorn {

struct Ray {
  Vector3 At(float distance) const { return origin + direction * distance; }

  Vector3 origin;
  Vector3 direction;  // distances along the ray count in its length, usually 1
};

struct Plane {
  static Plane Through(Vector3 point, Vector3 normal) { return {normal, -Dot(normal, point)}; }

  float DistanceTo(Vector3 point) const { return Dot(normal, point) + offset; }  // < 0 behind it
  std::optional<float> Hit(const Ray& ray) const;  // how far along it, from either side

  Vector3 normal;  // of length 1
  float offset = 0;
};

// Along the axes. As it stands it is empty, and takes the place of the first thing it includes.
struct BoundingBox {
  static BoundingBox Around(Vector3 center, Vector3 size) {
    return {center - size / 2, center + size / 2};
  }

  bool IsEmpty() const { return min.x > max.x; }
  Vector3 Center() const { return IsEmpty() ? Vector3() : (min + max) / 2; }
  Vector3 Size() const { return IsEmpty() ? Vector3() : max - min; }
  bool Contains(Vector3 point) const;

  void Include(Vector3 point);
  void Include(const BoundingBox& other);
  BoundingBox Transformed(const Matrix4& pose) const;  // the box round this one so moved

  std::optional<float> Hit(const Ray& ray) const;  // how far along it; 0 from inside

  bool operator==(const BoundingBox&) const = default;

  static constexpr float kFar = std::numeric_limits<float>::max();
  Vector3 min{kFar, kFar, kFar};
  Vector3 max{-kFar, -kFar, -kFar};
};

}  // namespace vorn

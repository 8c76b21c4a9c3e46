// A pose or a projection. It stands to the left of what it moves, so `a * b` does b first.
#pragma once

#include <array>

#include "foundation/math/quaternion.h"
#include "foundation/math/vector4.h"

namespace vorn {

struct Matrix4 {
  // Scales, then turns, then moves.
  static Matrix4 Pose(Vector3 position, Quaternion rotation, Vector3 scale);

  // What a camera that looks along z sees, into the cube from -1 to 1. A frustum's four sides are
  // given where they cut its near plane.
  static Matrix4 Frustum(float left, float right, float bottom, float top, float near, float far);
  static Matrix4 Perspective(float verticalDegrees, float aspect, float near, float far);
  static Matrix4 Orthographic(float left, float right, float bottom, float top, float near,
                              float far);

  Vector4 operator*(Vector4 v) const {
    return (columns[0] * v.x + columns[1] * v.y) + (columns[2] * v.z + columns[3] * v.w);
  }
  Vector3 TransformPoint(Vector3 p) const { return XYZ(*this * Vector4{p.x, p.y, p.z, 1}); }
  Vector3 TransformVector(Vector3 v) const { return XYZ(*this * Vector4{v.x, v.y, v.z, 0}); }
  Vector3 ProjectPoint(Vector3 p) const;  // with the perspective division
  Vector3 Translation() const { return XYZ(columns[3]); }

  bool operator==(const Matrix4&) const = default;

  // As they stand they change nothing.
  std::array<Vector4, 4> columns{{{1, 0, 0, 0}, {0, 1, 0, 0}, {0, 0, 1, 0}, {0, 0, 0, 1}}};

 private:
  static Vector3 XYZ(Vector4 v) { return {v.x, v.y, v.z}; }
};

inline Matrix4 operator*(const Matrix4& a, const Matrix4& b) {
  return {{a * b.columns[0], a * b.columns[1], a * b.columns[2], a * b.columns[3]}};
}

// All zeros for one that flattens space.
Matrix4 Inverse(const Matrix4& matrix);

}  // namespace vorn

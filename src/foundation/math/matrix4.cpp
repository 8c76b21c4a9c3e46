/*
 * Builds poses and projections column by column, applies them to points, and inverts them.
 * Perspective works out the sides of a frustum and leaves the rest to Frustum, while Orthographic
 * is a Pose without a turn.
 */
#include "foundation/math/matrix4.h"

#include <bit>
#include <cmath>
#include <utility>

#include "foundation/math/trigonometry.h"

namespace vorn {

Matrix4 Matrix4::Pose(Vector3 position, Quaternion rotation, Vector3 scale) {
  const auto [x, y, z, w] = rotation;
  // The first three columns are the turned axes, each stretched by its scale; this needs a
  // rotation of length 1.
  return {{Vector4{1 - 2 * (y * y + z * z), 2 * (x * y + w * z), 2 * (x * z - w * y)} * scale.x,
           Vector4{2 * (x * y - w * z), 1 - 2 * (x * x + z * z), 2 * (y * z + w * x)} * scale.y,
           Vector4{2 * (x * z + w * y), 2 * (y * z - w * x), 1 - 2 * (x * x + y * y)} * scale.z,
           Vector4{position.x, position.y, position.z, 1}}};
}

Matrix4 Matrix4::Frustum(float left, float right, float bottom, float top, float near, float far) {
  const float width = right - left, height = top - bottom, depth = far - near;
  // The 1 in the third column copies z into w for the later division. With near 1 and far 3, z = 1
  // gives (2 - 3) / 1 = -1 and z = 3 gives (6 - 3) / 3 = 1.
  return {{Vector4{2 * near / width, 0, 0, 0}, Vector4{0, 2 * near / height, 0, 0},
           Vector4{-(right + left) / width, -(top + bottom) / height, (far + near) / depth, 1},
           Vector4{0, 0, -2 * far * near / depth, 0}}};
}

Matrix4 Matrix4::Perspective(float verticalDegrees, float aspect, float near, float far) {
  const float halfAngle = verticalDegrees / 2 / kDegreesInRadian;
  const float top = near * Sin(halfAngle) / Cos(halfAngle);
  return Frustum(-top * aspect, top * aspect, -top, top, near, far);
}

Matrix4 Matrix4::Orthographic(float left, float right, float bottom, float top, float near,
                              float far) {
  const Vector3 scale{2 / (right - left), 2 / (top - bottom), 2 / (far - near)};
  // Pose moves after it scales, so the shift is scaled too: for x from 0 to 10 it is -5 * 0.2 =
  // -1.
  return Pose(Scaled(Vector3{left + right, bottom + top, near + far} / -2, scale), {}, scale);
}

Vector3 Matrix4::ProjectPoint(Vector3 p) const {
  const Vector4 projected = *this * Vector4{p.x, p.y, p.z, 1};
  return XYZ(projected) / projected.w;
}

// Gauss and Jordan, in double: a far plane a thousand times the near one leaves a float little.
Matrix4 Inverse(const Matrix4& matrix) {
  auto numbers = std::bit_cast<std::array<float, 16>>(matrix.columns);
  std::array<std::array<double, 8>, 4> lines{};
  // Each line takes a column, so this is the transpose. Its inverse is the transposed inverse,
  // which the same order of reading puts right at the end.
  for (int i = 0; i < 16; ++i) lines[i / 4][i % 4] = numbers[i];
  for (int i = 0; i < 4; ++i) lines[i][4 + i] = 1;

  for (int i = 0; i < 4; ++i) {
    // Brings the largest number left in this column to the pivot, which avoids a needless zero and
    // limits rounding errors.
    for (int other = i + 1; other < 4; ++other) {
      if (std::fabs(lines[other][i]) > std::fabs(lines[i][i])) std::swap(lines[other], lines[i]);
    }
    const double pivot = lines[i][i];
    if (pivot == 0) return {std::array<Vector4, 4>()};
    for (double& number : lines[i]) number /= pivot;
    for (int other = 0; other < 4; ++other) {
      const double factor = other == i ? 0 : lines[other][i];
      for (int k = 0; k < 8; ++k) lines[other][k] -= factor * lines[i][k];
    }
  }
  // The left half is now the identity, and the right half holds the inverse.
  for (int i = 0; i < 16; ++i) numbers[i] = static_cast<float>(lines[i / 4][4 + i % 4]);
  return {std::bit_cast<std::array<Vector4, 4>>(numbers)};
}

}  // namespace vorn

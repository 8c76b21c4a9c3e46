/*
 * Intersects rays with planes and boxes, and grows or moves boxes. The box code runs the same step
 * for each axis through a table of member pointers, and treats the empty box apart where its
 * reversed limits would mislead.
 */
#include "foundation/math/geometry.h"

#include <algorithm>
#include <cmath>

namespace vorn {
namespace {

constexpr float Vector3::*kAxes[] = {&Vector3::x, &Vector3::y, &Vector3::z};

}  // namespace

std::optional<float> Plane::Hit(const Ray& ray) const {
  // A ray along the plane divides by zero; the infinity or NaN is then turned down as no hit.
  const float distance = -DistanceTo(ray.origin) / Dot(normal, ray.direction);
  return std::isfinite(distance) && distance >= 0 ? std::optional(distance) : std::nullopt;
}

bool BoundingBox::Contains(Vector3 point) const {
  return std::ranges::all_of(
      kAxes, [&](auto axis) { return point.*axis >= min.*axis && point.*axis <= max.*axis; });
}

void BoundingBox::Include(Vector3 point) {
  Include(BoundingBox{point, point});
}

void BoundingBox::Include(const BoundingBox& other) {
  for (const auto axis : kAxes) {
    min.*axis = std::min(min.*axis, other.min.*axis);
    max.*axis = std::max(max.*axis, other.max.*axis);
  }
}

BoundingBox BoundingBox::Transformed(const Matrix4& pose) const {
  // Without this, an empty box would become a point at the pose's position, as its centre and size
  // read as zero.
  if (IsEmpty()) return {};
  const Vector3 size = Size();
  Vector3 reach;
  for (int i = 0; i < 3; ++i) {
    const Vector4 side = pose.columns[i] * size.*kAxes[i];
    // Absolute values make opposite corners count alike: a square of side 2 turned by 45 degrees
    // gets a width of 1.41 + 1.41.
    reach += {std::fabs(side.x), std::fabs(side.y), std::fabs(side.z)};
  }
  return Around(pose.TransformPoint(Center()), reach);
}

std::optional<float> BoundingBox::Hit(const Ray& ray) const {
  if (IsEmpty()) return std::nullopt;
  // Starting at 0 leaves out what lies behind the origin.
  float enters = 0, leaves = kFar;
  for (const auto axis : kAxes) {
    const float toMin = min.*axis - ray.origin.*axis, toMax = max.*axis - ray.origin.*axis;
    const float pace = ray.direction.*axis;
    if (pace == 0) {
      if (toMin > 0 || toMax < 0) return std::nullopt;
      continue;
    }
    enters = std::max(enters, std::min(toMin / pace, toMax / pace));
    leaves = std::min(leaves, std::max(toMin / pace, toMax / pace));
  }
  return enters <= leaves ? std::optional(enters) : std::nullopt;
}

}  // namespace vorn

#include "foundation/math/quaternion.h"

#include <cmath>

#include "foundation/math/trigonometry.h"

namespace vorn {
namespace {

constexpr float kHalfTurn = 3.14159274f;  // [radians]

bool HasDirection(Vector3 v) {
  return Normalized(v) != Vector3{};
}

// Any direction at right angles to a direction; for one on the x-y plane, the z axis.
Vector3 Perpendicular(Vector3 direction) {
  const Vector3 axis = std::fabs(direction.z) < 0.9f ? Vector3{0, 0, 1} : Vector3{0, 1, 0};
  return Normalized(axis - direction * Dot(axis, direction));
}

Quaternion AboutUnitAxis(Vector3 axis, float radians) {
  const Vector3 part = axis * Sin(radians * 0.5f);
  return {part.x, part.y, part.z, Cos(radians * 0.5f)};
}

Quaternion Scaled(Quaternion q, float factor) {
  return {q.x * factor, q.y * factor, q.z * factor, q.w * factor};
}

Quaternion OfLengthOne(Quaternion q) {
  return Scaled(q, 1 / std::sqrt(Dot(q, q)));
}

// Where the rotation takes the three axes. Each formula gives a multiple of the result; the one
// that is taken is far from zero.
Quaternion FromAxes(Vector3 r, Vector3 u, Vector3 f) {
  if (r.x + u.y + f.z > 0)
    return OfLengthOne({u.z - f.y, f.x - r.z, r.y - u.x, 1 + r.x + u.y + f.z});
  if (r.x >= u.y && r.x >= f.z) {
    return OfLengthOne({1 + r.x - u.y - f.z, r.y + u.x, r.z + f.x, u.z - f.y});
  }
  if (u.y >= f.z) return OfLengthOne({r.y + u.x, 1 + u.y - r.x - f.z, u.z + f.y, f.x - r.z});
  return OfLengthOne({r.z + f.x, u.z + f.y, 1 + f.z - r.x - u.y, r.y - u.x});
}

float MoveTowards(float current, float target, float maxChange) {
  return target > current ? std::min(current + maxChange, target)
                          : std::max(current - maxChange, target);
}

}  // namespace

Quaternion AngleAxis(float degrees, Vector3 axis) {
  if (!HasDirection(axis)) return {};
  return AboutUnitAxis(Normalized(axis), degrees / kDegreesInRadian);
}

Quaternion Euler(float x, float y, float z) {
  return AngleAxis(y, kViewUp) * AngleAxis(x, kViewRight) * AngleAxis(z, kViewForward);
}

Vector3 EulerAngles(Quaternion rotation) {
  const Vector3 right = rotation * kViewRight, up = rotation * kViewUp;
  const Vector3 forward = rotation * kViewForward;
  const float level = std::sqrt(forward.x * forward.x + forward.z * forward.z);
  // Looking straight up or down, y and z turn about the same axis: all of it goes to y.
  const bool steep = level < 1e-4f;
  const auto degrees = [](float y, float x) {
    return std::fmod(Atan2(y, x) * kDegreesInRadian + 360, 360.0f);
  };
  return {degrees(-forward.y, level),
          steep ? degrees(-right.z, right.x) : degrees(forward.x, forward.z),
          steep ? 0 : degrees(right.y, up.y)};
}

Quaternion LookRotation(Vector3 forward, Vector3 up) {
  if (!HasDirection(forward)) return {};
  const Vector3 ahead = Normalized(forward);
  Vector3 right = Normalized(Cross(up, ahead));
  if (right == Vector3{}) right = Cross(Perpendicular(ahead), ahead);  // it looks along `up`
  return FromAxes(right, Cross(ahead, right), ahead);
}

Quaternion operator*(Quaternion second, Quaternion first) {
  const Vector3 a{second.x, second.y, second.z};
  const Vector3 b{first.x, first.y, first.z};
  const Vector3 part = (b * second.w + a * first.w) + Cross(a, b);
  return {part.x, part.y, part.z, second.w * first.w - Dot(a, b)};
}

Vector3 operator*(Quaternion rotation, Vector3 v) {
  const Vector3 part{rotation.x, rotation.y, rotation.z};
  const Vector3 twiceCross = Cross(part, v) * 2;
  return (v + twiceCross * rotation.w) + Cross(part, twiceCross);
}

Quaternion Slerp(Quaternion a, Quaternion b, float t) {
  t = std::clamp(t, 0.0f, 1.0f);
  if (Dot(a, b) < 0) b = Scaled(b, -1);  // the same rotation, reached the shorter way

  // Between two that are this close, the straight line is as good as the arc.
  float shareOfA = 1 - t;
  float shareOfB = t;
  if (const float cosine = Dot(a, b); cosine < 0.9995f) {
    const float arc = Acos(cosine);
    shareOfA = Sin(shareOfA * arc);
    shareOfB = Sin(shareOfB * arc);
  }
  a = Scaled(a, shareOfA);
  b = Scaled(b, shareOfB);
  return OfLengthOne({a.x + b.x, a.y + b.y, a.z + b.z, a.w + b.w});
}

float Angle(Vector3 a, Vector3 b) {
  return Acos(CosOfAngle(a, b)) * kDegreesInRadian;
}

Vector3 RotateTowards(Vector3 current, Vector3 target, float maxRadians, float maxLengthChange) {
  if (!HasDirection(current) || !HasDirection(target)) {
    return current + ClampMagnitude(target - current, maxLengthChange);
  }
  const float oldLength = Magnitude(current);
  const float length = MoveTowards(oldLength, Magnitude(target), maxLengthChange);
  const Vector3 from = Normalized(current);
  const Vector3 to = Normalized(target);

  // Unlike the arc cosine, this is exact for small angles too.
  const Vector3 normal = Cross(from, to);
  const float apart = Atan2(Magnitude(normal), Dot(from, to));
  if (maxRadians >= 0 && apart < 1e-5f) return length == oldLength ? current : from * length;
  if (maxRadians >= apart) return to * length;

  const Vector3 axis = HasDirection(normal) ? Normalized(normal) : Perpendicular(from);
  return (AboutUnitAxis(axis, std::max(maxRadians, apart - kHalfTurn)) * from) * length;
}

}  // namespace vorn

// Rotations in the scene, where y is up and what is not turned looks along z; and angles between
// directions. They rest on our own trigonometry, so they too give the same bits everywhere.
#pragma once

#include "foundation/math/vector3.h"

namespace vorn {

inline constexpr float kDegreesInRadian = 57.29578f;

inline constexpr Vector3 kViewRight{1, 0, 0};
inline constexpr Vector3 kViewUp{0, 1, 0};
inline constexpr Vector3 kViewForward{0, 0, 1};

// Of length 1. As it stands it turns nothing.
struct Quaternion {
  float x = 0;
  float y = 0;
  float z = 0;
  float w = 1;

  bool operator==(const Quaternion&) const = default;
};

// Four zeros, as in data that was left unset, are no rotation.
inline bool IsValid(Quaternion rotation) {
  return rotation != Quaternion{0, 0, 0, 0};
}

// A quarter turn about z takes x to y. No turn about an axis of no length.
Quaternion AngleAxis(float degrees, Vector3 axis);
// [degrees] about z first, then about x, then about y.
Quaternion Euler(float x, float y, float z);
inline Quaternion Euler(Vector3 degrees) {
  return Euler(degrees.x, degrees.y, degrees.z);
}
// The way back: [degrees] each from 0 up to 360.
Vector3 EulerAngles(Quaternion rotation);
// Takes kViewForward to `forward`, and kViewUp as close to `up` as that allows. No turn for a
// `forward` of no length.
Quaternion LookRotation(Vector3 forward, Vector3 up = kViewUp);

inline Quaternion Inverse(Quaternion q) {
  return {-q.x, -q.y, -q.z, q.w};
}
Quaternion operator*(Quaternion second, Quaternion first);
Vector3 operator*(Quaternion rotation, Vector3 v);

inline float Dot(Quaternion a, Quaternion b) {
  return ((a.x * b.x + a.y * b.y) + a.z * b.z) + a.w * b.w;
}

// The shorter way from `a` at 0 to `b` at 1 at an even pace, and no further.
Quaternion Slerp(Quaternion a, Quaternion b, float t);

// ---- Between two directions. One of no length is at right angles to all ----
inline float CosOfAngle(Vector3 a, Vector3 b) {
  return std::clamp(Dot(Normalized(a), Normalized(b)), -1.0f, 1.0f);
}
float Angle(Vector3 a, Vector3 b);  // [degrees] from 0 to 180

// Turns `current` towards `target`, and takes its length towards the target's, each by at most so
// much. A negative angle turns it away, at most until it points the other way. Once it points the
// target's way it comes back exactly as it is, if its length may not change.
Vector3 RotateTowards(Vector3 current, Vector3 target, float maxRadians, float maxLengthChange);

}  // namespace vorn

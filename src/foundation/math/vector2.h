// A position or direction on the ground. Its formulas are fixed like those of Vector3.
#pragma once

#include <cmath>

#include "foundation/math/vector3.h"

namespace vorn {

// Equality is exact, so two vectors that differ in the last place of one part are unequal.
struct Vector2 {
  float x = 0;
  float y = 0;

  bool operator==(const Vector2&) const = default;
};

inline Vector2 ToVector2(Vector3 v) {
  return {v.x, v.y};
}
// The ground is the plane of x and y, so `z` is the height.
inline Vector3 ToVector3(Vector2 v, float z = 0) {
  return {v.x, v.y, z};
}

inline Vector2 operator+(Vector2 a, Vector2 b) {
  return {a.x + b.x, a.y + b.y};
}
inline Vector2 operator-(Vector2 a, Vector2 b) {
  return {a.x - b.x, a.y - b.y};
}
inline Vector2 operator*(Vector2 v, float factor) {
  return {v.x * factor, v.y * factor};
}
inline Vector2 operator/(Vector2 v, float divisor) {
  return {v.x / divisor, v.y / divisor};
}

inline float Dot(Vector2 a, Vector2 b) {
  return a.x * b.x + a.y * b.y;
}
inline float SqrMagnitude(Vector2 v) {
  return Dot(v, v);
}
inline float Magnitude(Vector2 v) {
  return std::sqrt(SqrMagnitude(v));
}
inline float Distance(Vector2 a, Vector2 b) {
  return Magnitude(a - b);
}
// Goes through Vector3 with a z of 0 to share its threshold: (3, 4) gives (0.6, 0.8), and a length
// of 1e-5 or less gives zero.
inline Vector2 Normalized(Vector2 v) {
  return ToVector2(Normalized(ToVector3(v)));
}

// The scalar Lerp clamps `t`, so 1.5 counts as 1.
inline Vector2 Lerp(Vector2 a, Vector2 b, float t) {
  return {Lerp(a.x, b.x, t), Lerp(a.y, b.y, t)};
}

inline void WriteText(CharArray& out, Vector2 v) {
  WriteText(out, ToVector3(v));
}

}  // namespace vorn

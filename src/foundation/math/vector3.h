// A position or direction in the world. The formulas here are part of every recorded battle: each
// rounds in the order in which it is written, so none may be rearranged.
#pragma once

#include <algorithm>
#include <cmath>

namespace vorn {

class CharArray;

struct Vector3 {
  float x = 0;
  float y = 0;
  float z = 0;

  bool operator==(const Vector3&) const = default;  // exactly; see NearlyEqual
};

inline Vector3 operator+(Vector3 a, Vector3 b) {
  return {a.x + b.x, a.y + b.y, a.z + b.z};
}
inline Vector3 operator-(Vector3 a, Vector3 b) {
  return {a.x - b.x, a.y - b.y, a.z - b.z};
}
inline Vector3 operator-(Vector3 v) {
  return {-v.x, -v.y, -v.z};
}
inline Vector3 operator*(Vector3 v, float factor) {
  return {v.x * factor, v.y * factor, v.z * factor};
}
inline Vector3 operator/(Vector3 v, float divisor) {
  return {v.x / divisor, v.y / divisor, v.z / divisor};
}
inline Vector3& operator+=(Vector3& a, Vector3 b) {
  return a = a + b;
}
inline Vector3& operator-=(Vector3& a, Vector3 b) {
  return a = a - b;
}

// Part by part.
inline Vector3 Scaled(Vector3 v, Vector3 factors) {
  return {v.x * factors.x, v.y * factors.y, v.z * factors.z};
}

inline float Dot(Vector3 a, Vector3 b) {
  return (a.x * b.x + a.y * b.y) + a.z * b.z;
}
inline Vector3 Cross(Vector3 a, Vector3 b) {
  return {a.y * b.z - a.z * b.y, a.z * b.x - a.x * b.z, a.x * b.y - a.y * b.x};
}
inline float SqrMagnitude(Vector3 v) {
  return Dot(v, v);
}
inline float Magnitude(Vector3 v) {
  return std::sqrt(SqrMagnitude(v));
}
inline float Distance(Vector3 a, Vector3 b) {
  return Magnitude(a - b);
}

// What the rules mean when they call two vectors equal.
inline bool NearlyEqual(Vector3 a, Vector3 b) {
  return SqrMagnitude(a - b) < 9.9999994e-11f;
}

// Of length 1; zero for a vector too short to have a direction.
inline Vector3 Normalized(Vector3 v) {
  const float length = Magnitude(v);
  return length > 1e-5f ? v / length : Vector3{};
}

inline Vector3 ClampMagnitude(Vector3 v, float maxLength) {
  return SqrMagnitude(v) > maxLength * maxLength ? Normalized(v) * maxLength : v;
}

// From `a` at 0 to `b` at 1, and no further.
inline float Lerp(float a, float b, float t) {
  return a + (b - a) * std::clamp(t, 0.0f, 1.0f);
}
inline Vector3 Lerp(Vector3 a, Vector3 b, float t) {
  return a + (b - a) * std::clamp(t, 0.0f, 1.0f);
}

// The simulation has z up, the scene y: the way from either to the other.
inline Vector3 SwapYZ(Vector3 v) {
  return {v.x, v.z, v.y};
}

void WriteText(CharArray& out, Vector3 v);  // for logs

}  // namespace vorn

// Four numbers: a point before its perspective division, or a shader's property.
#pragma once

namespace vorn {

struct Vector4 {
  float x = 0;
  float y = 0;
  float z = 0;
  float w = 0;

  bool operator==(const Vector4&) const = default;
};

inline Vector4 operator+(Vector4 a, Vector4 b) {
  return {a.x + b.x, a.y + b.y, a.z + b.z, a.w + b.w};
}
inline Vector4 operator-(Vector4 a, Vector4 b) {
  return {a.x - b.x, a.y - b.y, a.z - b.z, a.w - b.w};
}
inline Vector4 operator*(Vector4 v, float factor) {
  return {v.x * factor, v.y * factor, v.z * factor, v.w * factor};
}

}  // namespace vorn

// A colour with an alpha, each part from 0 to 1. Without values it is transparent black.
#pragma once

namespace vorn {

struct Color {
  float r = 0;
  float g = 0;
  float b = 0;
  float a = 0;

  bool operator==(const Color&) const = default;
};

inline constexpr Color kWhite{1, 1, 1, 1};
inline constexpr Color kBlack{0, 0, 0, 1};

// All four parts alike.
inline Color operator+(Color a, Color b) {
  return {a.r + b.r, a.g + b.g, a.b + b.b, a.a + b.a};
}
inline Color operator-(Color a, Color b) {
  return {a.r - b.r, a.g - b.g, a.b - b.b, a.a - b.a};
}
inline Color operator*(Color a, Color b) {
  return {a.r * b.r, a.g * b.g, a.b * b.b, a.a * b.a};
}
inline Color operator*(Color color, float factor) {
  return color * Color{factor, factor, factor, factor};
}

}  // namespace vorn

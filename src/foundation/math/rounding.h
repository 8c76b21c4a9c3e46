// Rounding that gives the same bits with every compiler, and the way from floating point to whole
// numbers: what does not fit becomes the nearest number that does, NaN becomes 0.
#pragma once

#include <algorithm>
#include <cmath>
#include <concepts>
#include <cstdint>
#include <limits>

namespace vorn {

// The nearest whole number; halves go away from zero (2.5 to 3, -2.5 to -3).
inline double Round(double value) {
  if (!(std::fabs(value) < 0x1p52)) return value;  // whole already
  const auto whole = static_cast<double>(static_cast<int64_t>(value + std::copysign(0.5, value)));
  return std::copysign(whole, value);
}
inline float Round(float value) {
  return static_cast<float>(Round(double{value}));
}

// The same for the last of so many decimal places, at most 9. Positions are kept to two places,
// step lengths and speeds to three.
inline float Round(float value, int digits) {
  constexpr double kPowersOfTen[] = {1, 1e1, 1e2, 1e3, 1e4, 1e5, 1e6, 1e7, 1e8, 1e9};
  const double power = kPowersOfTen[digits];
  return static_cast<float>(Round(double{value} * power) / power);
}

// The nearest whole number; halves go to the even one (2.5 to 2, 3.5 to 4). Tiles are found so.
inline double RoundToEven(double value) {
  if (!(std::fabs(value) < 0x1p52)) return value;     // whole already
  const double shift = std::copysign(0x1p52, value);  // leaves no room for a fraction
  return std::copysign((value + shift) - shift, value);
}

// The number without its fraction.
template <std::signed_integral Whole>
Whole Truncate(double value) {
  constexpr Whole kMin = std::numeric_limits<Whole>::min();
  constexpr auto kLow = static_cast<double>(kMin);
  if (value >= kLow && value < -kLow) return static_cast<Whole>(value);
  if (std::isnan(value)) return 0;
  return value < 0 ? kMin : std::numeric_limits<Whole>::max();
}
inline int32_t TruncateToInt(double value) {
  return Truncate<int32_t>(value);
}
inline int64_t TruncateToLong(double value) {
  return Truncate<int64_t>(value);
}

inline int32_t FloorToInt(double value) {
  const int32_t whole = TruncateToInt(value);
  return whole - (value < whole && whole != std::numeric_limits<int32_t>::min());
}
inline int32_t CeilToInt(double value) {
  const int32_t whole = TruncateToInt(value);
  return whole + (value > whole && whole != std::numeric_limits<int32_t>::max());
}
// The same for a sum that was worked out in 64 bits.
inline int32_t Saturate(int64_t value) {
  using Limits = std::numeric_limits<int32_t>;
  return static_cast<int32_t>(std::clamp<int64_t>(value, Limits::min(), Limits::max()));
}

inline int32_t RoundToInt(double value) {
  return TruncateToInt(Round(value));
}
inline int32_t RoundToEvenInt(double value) {
  return TruncateToInt(RoundToEven(value));
}

}  // namespace vorn

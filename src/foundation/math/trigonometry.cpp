#include "foundation/math/trigonometry.h"

#include <algorithm>
#include <cmath>
#include <cstdint>
#include <initializer_list>
#include <limits>
#include <numbers>

#include "foundation/math/rounding.h"

namespace vorn {
namespace {

constexpr double kPi = std::numbers::pi;
constexpr double kNaN = std::numeric_limits<double>::quiet_NaN();

// 1 - x/d1 * (1 - x/d2 * (...)), the divisors given from the innermost to the outermost.
double AlternatingSeries(double x, std::initializer_list<double> divisors) {
  double sum = 1;
  for (const double divisor : divisors) sum = 1 - x * (1 / divisor) * sum;
  return sum;
}

// Taylor's series, as exact as a double within an eighth of a turn.
double SinNearZero(double x) {
  return x * AlternatingSeries(x * x, {14 * 15, 12 * 13, 10 * 11, 8 * 9, 6 * 7, 4 * 5, 2 * 3});
}
double CosNearZero(double x) {
  return AlternatingSeries(x * x, {15 * 16, 13 * 14, 11 * 12, 9 * 10, 7 * 8, 5 * 6, 3 * 4, 1 * 2});
}

// The sine of the angle and so many quarter turns more.
double SinTurned(double angle, int32_t quarterTurns) {
  if (!(std::fabs(angle) <= 0x1p30)) return kNaN;
  // π/2 in three parts. The first two are so short that their multiples are exact.
  constexpr double kQuarterTurn[] = {0x1.921fb4p+0, 0x1.4442dp-24, 0x1.8469898cc517p-48};
  const int32_t quarters = RoundToInt(angle * (2 / kPi));
  for (const double part : kQuarterTurn) angle -= quarters * part;

  const int32_t quadrant = (quarters + quarterTurns) & 3;
  const double sine = quadrant % 2 == 0 ? SinNearZero(angle) : CosNearZero(angle);
  return quadrant < 2 ? sine : -sine;
}

// For a slope from 0 to 1: the angle of the nearest eighth, and the series for what is left.
double AtanOfGentleSlope(double slope) {
  constexpr double kAtanOfEighths[] = {0.0,
                                       0.12435499454676144,
                                       0.24497866312686414,
                                       0.35877067027057225,
                                       0.4636476090008061,
                                       0.5585993153435624,
                                       0.6435011087932844,
                                       0.7188299996216245,
                                       0.7853981633974483};
  const int32_t eighths = TruncateToInt(slope * 8 + 0.5);
  const double nearest = eighths * 0.125;
  const double rest = (slope - nearest) / (1 + slope * nearest);
  const double square = rest * rest;
  double sum = 0;
  for (const double term : {1.0 / 11, 1.0 / 9, 1.0 / 7, 1.0 / 5, 1.0 / 3, 1.0}) {
    sum = term - square * sum;
  }
  return kAtanOfEighths[eighths] + rest * sum;
}

double Direction(double y, double x) {
  if (std::isnan(x) || std::isnan(y)) return kNaN;
  const double across = std::fabs(x);
  const double up = std::fabs(y);
  double angle = 0;
  if (up != across) {
    angle = AtanOfGentleSlope(std::min(up, across) / std::max(up, across));
  } else if (up > 0) {
    angle = kPi / 4;  // also when both are infinite
  }
  if (up > across) angle = kPi / 2 - angle;
  if (std::signbit(x)) angle = kPi - angle;
  return std::copysign(angle, y);
}

}  // namespace

float Sin(float angle) {
  return static_cast<float>(SinTurned(angle, 0));
}

float Cos(float angle) {
  return static_cast<float>(SinTurned(angle, 1));
}

float Atan2(float y, float x) {
  return static_cast<float>(Direction(y, x));
}

float Acos(float cosine) {
  const double x = cosine;
  return static_cast<float>(Direction(std::sqrt((1 - x) * (1 + x)), x));
}

}  // namespace vorn

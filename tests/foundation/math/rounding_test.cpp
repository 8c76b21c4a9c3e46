/*
 * Pins the rounding functions to tables of inputs and results: halves of doubles, floats rounded
 * to decimal places, and truncation to whole numbers that limits what does not fit. Results are
 * compared without any tolerance, and SCOPED_TRACE names the input of a row that fails.
 */
#include "foundation/math/rounding.h"

#include <gtest/gtest.h>

#include <cmath>
#include <limits>

namespace vorn {
namespace {

constexpr double kInfinity = std::numeric_limits<double>::infinity();
constexpr double kNaN = std::numeric_limits<double>::quiet_NaN();

TEST(Rounding, HalvesGoAwayFromZeroOrToTheEvenNumber) {
  struct Case {
    double value, awayFromZero, toEven;
  };
  // At 2^51 doubles are 0.5 apart, so 0x1p51 + 0.5 is still a half that has to be rounded. From
  // 2^52 on every double is whole and must come back unchanged.
  const Case cases[] = {
      {2.5, 3, 2},
      {-2.5, -3, -2},
      {3.5, 4, 4},
      {0.5, 1, 0},
      {2.4999999, 2, 2},
      {-0.3, -0.0, -0.0},
      {0x1p51 + 0.5, 0x1p51 + 1, 0x1p51},
      {0x1p52 + 1, 0x1p52 + 1, 0x1p52 + 1},
      {1e300, 1e300, 1e300},
      {-kInfinity, -kInfinity, -kInfinity},
  };
  for (const Case& c : cases) {
    SCOPED_TRACE(c.value);
    EXPECT_EQ(Round(c.value), c.awayFromZero);
    EXPECT_EQ(RoundToEven(c.value), c.toEven);
    // EXPECT_EQ takes -0.0 and 0.0 for equal, so the sign needs its own check: -0.3 has to give
    // -0.0.
    EXPECT_EQ(std::signbit(Round(c.value)), std::signbit(c.value));
    EXPECT_EQ(std::signbit(RoundToEven(c.value)), std::signbit(c.value));
  }
  EXPECT_TRUE(std::isnan(Round(kNaN)));
  EXPECT_TRUE(std::isnan(RoundToEven(kNaN)));
}

TEST(Rounding, KeepsSoManyDecimalPlaces) {
  // 1.125 and 0.0625 are exact in binary and so are true halves: 112.5 becomes 113 and 62.5
  // becomes 63.
  EXPECT_EQ(Round(1.125f, 2), 1.13f);
  EXPECT_EQ(Round(-1.125f, 2), -1.13f);
  EXPECT_EQ(Round(0.0625f, 3), 0.063f);
  // 0.145f is 0.14499999 and stays below the half, as it is widened and not read as a decimal.
  EXPECT_EQ(Round(0.145f, 2), 0.14f);
}

TEST(Rounding, NumbersThatDoNotFitBecomeTheNearestThatDoes) {
  struct Case {
    double value;
    int32_t whole;
    int64_t longWhole;
  };
  constexpr int32_t kMin = std::numeric_limits<int32_t>::min();
  constexpr int32_t kMax = std::numeric_limits<int32_t>::max();
  constexpr int64_t kLongMin = std::numeric_limits<int64_t>::min();
  constexpr int64_t kLongMax = std::numeric_limits<int64_t>::max();
  // C++ leaves the cast of a double that does not fit undefined, so these rows fix the outcome.
  // 2147483647.9 fits once its fraction is cut, 3e9 fits only 64 bits, and 0x1p63 is one more than
  // kLongMax.
  const Case cases[] = {
      {-1.9, -1, -1},
      {2147483647.9, kMax, kMax},
      {3e9, kMax, 3000000000},
      {-2147483648.9, kMin, kMin},
      {0x1p63, kMax, kLongMax},
      {-0x1p63, kMin, kLongMin},
      {kInfinity, kMax, kLongMax},
      {-kInfinity, kMin, kLongMin},
      {kNaN, 0, 0},
  };
  for (const Case& c : cases) {
    SCOPED_TRACE(c.value);
    EXPECT_EQ(TruncateToInt(c.value), c.whole);
    EXPECT_EQ(TruncateToLong(c.value), c.longWhole);
  }
}

}  // namespace
}  // namespace vorn

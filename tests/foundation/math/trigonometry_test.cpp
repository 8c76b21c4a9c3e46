/*
 * Holds the float functions Sin, Cos, Atan2 and Acos to the results of the standard library's
 * double functions, rounded to float. One test sweeps random arguments of growing size, the other
 * takes the axes, the ends of the domains and arguments that give no number.
 */
#include "foundation/math/trigonometry.h"

#include <gtest/gtest.h>

#include <cmath>
#include <limits>
#include <numbers>
#include <random>

namespace vorn {
namespace {

constexpr float kPi = std::numbers::pi_v<float>;
constexpr float kFloatInfinity = std::numeric_limits<float>::infinity();

// The library's double is good to 29 more bits, so it rounds to the float that is nearest.
TEST(Trigonometry, GivesTheNearestFloat) {
  // The fixed seed gives the same arguments in each run, so a failure can be repeated.
  std::mt19937 random(1);
  const auto upTo = [&](float limit) {
    // A draw lies between 0 and 2^32 - 1; times 2^-31 that is 0 to 2, and less 1 it spans -limit
    // to limit.
    return (static_cast<float>(random()) * 0x1p-31f - 1) * limit;
  };
  for (const float limit : {1e-3f, 1.0f, 8.0f, 1e3f, 1e9f}) {
    for (int i = 0; i < 20000; ++i) {
      const float a = upTo(limit);
      const float b = upTo(8);
      ASSERT_EQ(Sin(a), static_cast<float>(std::sin(double{a}))) << a;
      ASSERT_EQ(Cos(a), static_cast<float>(std::cos(double{a}))) << a;
      ASSERT_EQ(Atan2(a, b), static_cast<float>(std::atan2(double{a}, double{b}))) << a << " " << b;
      // b lies between -8 and 8, so b / 8 stays in the domain of Acos.
      ASSERT_EQ(Acos(b / 8), static_cast<float>(std::acos(double{b / 8}))) << b;
    }
  }
}

TEST(Trigonometry, AxesAndTheEndsOfTheDomains) {
  EXPECT_EQ(Sin(0), 0);
  EXPECT_EQ(Cos(0), 1);
  EXPECT_EQ(Sin(kPi), static_cast<float>(std::sin(double{kPi})));
  EXPECT_EQ(Atan2(0, 0), 0);
  EXPECT_EQ(Atan2(0, -2), kPi);
  EXPECT_EQ(Atan2(-2, 0), -kPi / 2);
  EXPECT_EQ(Atan2(kFloatInfinity, kFloatInfinity), kPi / 4);
  EXPECT_EQ(Acos(1), 0);
  EXPECT_EQ(Acos(-1), kPi);
  // NaN equals nothing, itself included, hence isnan. Cos(1e10f) belongs here although its
  // argument is finite, whereas the sweep above still expects numbers up to 1e9.
  for (const float none :
       {Acos(1.001f), Sin(kFloatInfinity), Cos(1e10f), Atan2(std::nanf(""), 1)}) {
    EXPECT_TRUE(std::isnan(none));
  }
}

}  // namespace
}  // namespace vorn

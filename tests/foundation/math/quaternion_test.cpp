/*
 * Checks rotations by turning known vectors and comparing where they end up, since a quaternion
 * and its negative mean the same turn. Inputs without a direction are expected to give the
 * identity.
 */
#include "foundation/math/quaternion.h"

#include <gtest/gtest.h>

namespace vorn {
namespace {

testing::AssertionResult Near(Vector3 actual, Vector3 expected) {
  if (Distance(actual, expected) < 1e-5f) return testing::AssertionSuccess();
  return testing::AssertionFailure() << actual.x << ", " << actual.y << ", " << actual.z;
}

TEST(Quaternion, TurnsAboutAxesInTheStatedOrder) {
  // The axis need not have length 1, and the part along it, z = 1, stays as it was.
  EXPECT_TRUE(Near(AngleAxis(90, {0, 0, 5}) * Vector3{2, 0, 1}, {0, 2, 1}));
  EXPECT_TRUE(Near(Euler(0, 90, 0) * kViewForward, kViewRight));
  // Right goes up about z, forward about x, and right again about y.
  EXPECT_TRUE(Near(Euler(90, 90, 90) * kViewRight, kViewRight));
  EXPECT_EQ(AngleAxis(90, {}), Quaternion{});
}

TEST(Quaternion, LooksAlongAnyDirectionWithItsUpKept) {
  // The expected up is the given one made perpendicular to forward. For 0, 3, 4 the direction is
  // 0, .6, .8, and taking its share out of up leaves 0, .64, -.48, which has length .8 and so
  // becomes 0, .8, -.6.
  const struct {
    Vector3 forward, up, expectedUp;
  } cases[] = {{{3, 0, 4}, kViewUp, kViewUp},        {{0, 0, -2}, kViewUp, kViewUp},
               {{0, 0, -1}, -kViewUp, -kViewUp},     {{0, 0, 1}, -kViewUp, -kViewUp},
               {{0, 3, 4}, kViewUp, {0, .8f, -.6f}}, {{-1, 0, 0}, {0, 0, 2}, kViewForward}};
  for (const auto& [forward, up, expectedUp] : cases) {
    EXPECT_TRUE(Near(LookRotation(forward, up) * kViewForward, Normalized(forward)));
    EXPECT_TRUE(Near(LookRotation(forward, up) * kViewUp, expectedUp));
  }
  // Forward and up coincide here, so no particular up can be expected and only forward is checked.
  EXPECT_TRUE(Near(LookRotation(kViewUp) * kViewForward, kViewUp));
  EXPECT_EQ(LookRotation({}), Quaternion{});
}

TEST(Quaternion, SlerpGoesTheShorterWayAtAnEvenPace) {
  const Quaternion from = AngleAxis(10, kViewUp);
  const Quaternion to = AngleAxis(250, kViewUp);  // 120 degrees the other way
  // A quarter of the 120 degrees is 30, and 10 - 30 gives -20.
  EXPECT_TRUE(Near(Slerp(from, to, 0.25f) * kViewRight, AngleAxis(-20, kViewUp) * kViewRight));
  // Amounts beyond 1 stop at the goal.
  EXPECT_TRUE(Near(Slerp(from, to, 7) * kViewRight, to * kViewRight));
  EXPECT_TRUE(Near(Slerp(from, from, 0.5f) * kViewRight, from * kViewRight));
}

TEST(RotateTowards, KeepsToItsLimits) {
  constexpr float kEighth = 0.78539816f;
  // The fourth argument limits the change in length. With 0 the vector keeps its 2, so 45 degrees
  // gives 1.414 on both axes.
  EXPECT_TRUE(Near(RotateTowards({2, 0, 0}, {0, 9, 0}, kEighth, 0), {1.414214f, 1.414214f, 0}));
  // 3 radians are more than the 90 degrees needed, so the turn stops at the goal, while the length
  // grows by 1 of the 7 missing.
  EXPECT_TRUE(Near(RotateTowards({2, 0, 0}, {0, 9, 0}, 3, 1), {0, 3, 0}));
  // A negative angle turns away from the goal and stops at its exact opposite.
  EXPECT_TRUE(Near(RotateTowards({2, 0, 0}, {0, 9, 0}, -3, 0), {0, -2, 0}));
  // Right about, it stays on the ground.
  EXPECT_TRUE(Near(RotateTowards({1, 0, 0}, {-1, 0, 0}, 2 * kEighth, 0), {0, 1, 0}));
}

TEST(RotateTowards, ComesToRestExactly) {
  const Vector3 goal{-1.3f, 0.7f, 0};
  Vector3 v{2.1f, 0.4f, 0};
  // The vectors are about 2.46 radians apart, so ten steps of 0.25 arrive and the other three must
  // hold still.
  for (int i = 0; i < 13; ++i) v = RotateTowards(v, goal, 0.25f, 0);
  // Exact equality is meant, as a vector at rest must not jitter by rounding.
  EXPECT_EQ(RotateTowards(v, goal, 0.25f, 0), v);
  EXPECT_TRUE(Near(Normalized(v), Normalized(goal)));
}

}  // namespace
}  // namespace vorn

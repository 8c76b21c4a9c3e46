/*
 * Checks the spline functions on short paths whose results can be worked out by hand; progress
 * counts points, so 1.5 lies halfway from the second to the third.
 */
#include "sim/movement/vehicles/spline.h"

#include <gtest/gtest.h>

#include <cmath>
#include <limits>
#include <vector>

namespace vorn::Spline {
namespace {

const std::vector<Vector2> kHook{{0, 0}, {4, 0}, {4, 4}, {0, 4}};

// The values follow if a neighbour past either end is the end point again. At 1.5, x is (-0 + 9*4
// + 9*4 - 0) / 16 = 4.5; at 3.5 only the first of the four points is not {0, 4}, which leaves x =
// -4 / 16 = -0.25.
TEST(Spline, RunsThroughItsPointsAndBulgesBetweenThem) {
  const struct {
    float progress;
    Vector2 point;
  } cases[] = {{0, {0, 0}},         {2, {4, 4}}, {1.5f, {4.5f, 2}}, {0.5f, {2, -0.25f}},
               {3.5f, {-0.25f, 4}}, {9, {0, 4}}, {-7.5f, {0, 0}}};
  for (const auto& [progress, point] : cases) {
    EXPECT_EQ(CatmullRom(kHook, progress), point) << progress;
  }
}

TEST(Spline, AnExtendedLineIsRunAtAnEvenPace) {
  const std::vector<Vector3> line{{0, 0, 0}, {8, 0, 4}};
  EXPECT_EQ(CatmullRomWithOvershoot(line, 0.25f, 1, 1), (Vector3{2, 0, 1}));
  EXPECT_EQ(CatmullRomWithOvershoot(line, 50, 1, 1), line[1]);
  // With an overshoot of 1, x rises at the start by (8 - -8) / 2 = 8; with 0 the start is its own
  // neighbour, so by (8 - 0) / 2 = 4.
  EXPECT_EQ(CatmullRomDerivativeWithOvershoot(line, 0, 1, 1), line[1]);
  EXPECT_EQ(CatmullRomDerivativeWithOvershoot(line, 0, 0, 1), line[1] / 2);
}

TEST(Spline, TheDerivativeIsTheSlopeOfTheCurve) {
  const std::vector<Vector3> path{{0, 1, 2}, {3, -1, 0}, {4, 4, 1}, {9, 2, 5}};
  constexpr float kAt = 1.3f, kStep = 0.01f;
  const Vector3 rise = CatmullRomWithOvershoot(path, kAt + kStep, 1, 1) -
                       CatmullRomWithOvershoot(path, kAt - kStep, 1, 1);
  const Vector3 slope = CatmullRomDerivativeWithOvershoot(path, kAt, 1, 1);
  EXPECT_LT(Distance(slope, rise / (2 * kStep)), 0.01f);
}

TEST(Spline, BadArgumentsReadNothingOutsideThePath) {
  EXPECT_EQ(CatmullRom(std::span<const Vector2>(), 1), Vector2{});
  EXPECT_TRUE(std::isnan(CatmullRom(kHook, std::numeric_limits<float>::infinity()).x));
}

}  // namespace
}  // namespace vorn::Spline

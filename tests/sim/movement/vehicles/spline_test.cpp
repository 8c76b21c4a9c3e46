#include "sim/movement/vehicles/spline.h"

#include <gtest/gtest.h>

#include <limits>

namespace vorn::Spline {
namespace {

const std::vector<Vector2> kHook{{0, 0}, {4, 0}, {4, 4}, {0, 4}};

TEST(Spline, RunsThroughItsPointsAndBulgesBetweenThem) {
  const struct {
    float progress;
    Vector2 point;
  } cases[] = {{0, {0, 0}},         {2, {4, 4}}, {1.5f, {4.5f, 2}}, {0.5f, {2, -0.25f}},
               {3.5f, {-0.25f, 4}}, {9, {0, 4}}, {-7.5f, {0, 0}}};
  for (const auto& [progress, point] : cases) {
    EXPECT_EQ(CatmullRom(kHook, progress), point) << progress;
  }
  EXPECT_EQ(CatmullRomLoop(kHook, 7.5f, 0), (Vector2{-0.5f, 2}));
  EXPECT_EQ(CatmullRomLoop(kHook, 3, 1), kHook[1]);
}

TEST(Spline, AnExtendedLineIsRunAtAnEvenPace) {
  const std::vector<Vector3> line{{0, 0, 0}, {8, 0, 4}};
  EXPECT_EQ(CatmullRomWithOvershoot(line, 0.25f, 1, 1), (Vector3{2, 0, 1}));
  EXPECT_EQ(CatmullRomDerivativeWithOvershoot(line, 0, 1, 1), line[1]);
  EXPECT_EQ(CatmullRomDerivativeWithOvershoot(line, 0, 0, 1), line[1] / 2);
  EXPECT_EQ(CatmullRomSecondDerivativeWithOvershoot(line, 0.25f, 1, 1), Vector3{});
}

TEST(Spline, DerivativesAreTheSlopesOfTheCurve) {
  const std::vector<Vector3> path{{0, 1, 2}, {3, -1, 0}, {4, 4, 1}, {9, 2, 5}};
  constexpr float kAt = 1.3f, kStep = 0.01f;
  const Vector3 rise = CatmullRom(path, kAt + kStep) - CatmullRom(path, kAt - kStep);
  const Vector3 bend =
      CatmullRomDerivative(path, kAt + kStep) - CatmullRomDerivative(path, kAt - kStep);
  EXPECT_LT(Distance(CatmullRomDerivative(path, kAt), rise / (2 * kStep)), 0.01f);
  EXPECT_LT(Distance(CatmullRomSecondDerivative(path, kAt), bend / (2 * kStep)), 0.01f);
}

TEST(Spline, SubdividesEverySegmentAndRepeatsTheEnd) {
  const std::vector<Vector2> points = Subdivide(kHook, 2);
  ASSERT_EQ(points.size(), 9u);
  EXPECT_EQ(points[3], (Vector2{4.5f, 2}));
  EXPECT_EQ(points[6], kHook[3]);
  EXPECT_EQ(points[8], kHook[3]);
  EXPECT_EQ(SubdivideDerivative(kHook, 2).at(2), (Vector2{2, 2}));
}

TEST(Spline, BadArgumentsReadNothingOutsideThePath) {
  EXPECT_EQ(CatmullRom(std::span<const Vector2>(), 1), Vector2{});
  EXPECT_EQ(CatmullRomLoop(kHook, -1, 0), kHook[3]);
  EXPECT_EQ(CatmullRomLoop(kHook, 1, 4), Vector2{});
  EXPECT_EQ(CatmullRomWithOvershoot(kHook, 50, 1, 1), kHook[3]);
  EXPECT_TRUE(std::isnan(CatmullRom(kHook, std::numeric_limits<float>::infinity()).x));
  EXPECT_TRUE(Subdivide(kHook, 0).empty());
}

}  // namespace
}  // namespace vorn::Spline

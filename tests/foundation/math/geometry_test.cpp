/*
 * Checks matrices, rays, curves and damping against values worked out by hand or by a second
 * route. The view looks along positive z, and projections map what they enclose to a cube from -1
 * to 1.
 */
#include "foundation/math/geometry.h"

#include <gtest/gtest.h>

#include "foundation/math/curve.h"
#include "foundation/math/smooth_damp.h"

namespace vorn {
namespace {

TEST(Matrix4, APoseAgreesWithItsPartsAndIsUndoneByItsInverse) {
  const Vector3 position{1, 2, 3}, scale{2, 0.5f, -1}, point{4, -5, 6};
  const Quaternion rotation = Euler(20, 130, 250);
  const Matrix4 pose = Matrix4::Pose(position, rotation, scale);
  const Vector3 moved = pose.TransformPoint(point);
  // The parts apply in the order scale, rotation, position.
  EXPECT_LT(Distance(moved, position + rotation * Scaled(point, scale)), 1e-4f);
  EXPECT_LT(Distance(Inverse(pose).TransformPoint(moved), point), 1e-4f);
  EXPECT_LT(Distance(EulerAngles(rotation), {20, 130, 250}), 1e-2f);
  // At 90 degrees about x, the turns about y and z share an axis, so the angles are less exact and
  // get a wider tolerance.
  EXPECT_LT(Distance(EulerAngles(Euler(90, 40, 0)), {90, 40, 0}), 0.1f);
  // A scale of zero has no inverse, and the result then takes the point to the origin.
  EXPECT_EQ(Inverse(Matrix4::Pose(position, rotation, {})).TransformPoint(point), Vector3());
}

TEST(Matrix4, ProjectionsTakeTheirCornersToTheCube) {
  const Matrix4 offCentre = Matrix4::Frustum(0, 2, -1, 3, 1, 10);
  EXPECT_LT(Distance(offCentre.ProjectPoint({0, -1, 1}), {-1, -1, -1}), 1e-5f);
  // The sides are given at the near distance of 1, so at 10 the corner 2, 3 has moved out to 20,
  // 30.
  EXPECT_LT(Distance(offCentre.ProjectPoint({20, 30, 10}), {1, 1, 1}), 1e-5f);
  // 90 degrees makes the half height equal to the depth, 5, and the aspect of 2 doubles the half
  // width to 10.
  EXPECT_LT(Distance(Matrix4::Perspective(90, 2, 1, 5).ProjectPoint({10, 5, 5}), {1, 1, 1}), 1e-5f);
  EXPECT_EQ(Matrix4::Orthographic(0, 2, -1, 3, 1, 9).ProjectPoint({2, -1, 9}), (Vector3{1, -1, 1}));
}

TEST(Geometry, RaysHitOnlyWhatIsAhead) {
  const BoundingBox box = BoundingBox::Around({0, 0, 5}, {2, 2, 2});
  const Plane plane = Plane::Through({0, 0, 4}, kViewForward);
  // The box reaches from 4 to 6 along z. A ray that starts inside it hits at 0.
  EXPECT_EQ(box.Hit({{}, kViewForward}), 4);
  EXPECT_EQ(box.Hit({{0, 0, 5}, kViewUp}), 0);
  EXPECT_FALSE(box.Hit({{}, -kViewForward}));
  EXPECT_FALSE(box.Hit({{2, 0, 0}, kViewForward}));
  EXPECT_EQ(plane.Hit({{}, kViewForward}), 4);
  EXPECT_FALSE(plane.Hit({{}, -kViewForward}));
  // A ray along the plane never meets it.
  EXPECT_FALSE(plane.Hit({{}, kViewUp}));
  // The scale takes 4 to 6 along z to 12 to 18, and the turn then lays that range along x.
  const BoundingBox turned = box.Transformed(Matrix4::Pose({}, Euler(0, 90, 0), {1, 1, 3}));
  EXPECT_LT(Distance(turned.min, {12, -1, -1}) + Distance(turned.max, {18, 1, 1}), 1e-4f);
}

TEST(Curve, GoesStraightOrSmoothlyThroughItsKeys) {
  Curve straight({{0, 0}, {1, 10}, {3, 11}}), smooth = straight;
  for (size_t key = 0; key < 3; ++key) straight.Straighten(key), smooth.Smooth(key);
  EXPECT_FLOAT_EQ(straight.At(0.25f), 2.5f);
  EXPECT_FLOAT_EQ(straight.At(2), 10.5f);
  // Outside the keys the curve holds its end values.
  EXPECT_EQ(straight.At(-1), 0);
  EXPECT_EQ(straight.At(9), 11);
  // The smooth curve starts flat, where the straight one would already have reached 1.
  EXPECT_LT(smooth.At(0.1f), 0.5f);
  // Rising keys must give a curve that does not dip or overshoot between them.
  for (float time = 0; time < 3; time += 0.1f) EXPECT_LE(smooth.At(time), smooth.At(time + 0.1f));
}

TEST(SmoothDamp, ComesOutTheSameAtAnyFrameRate) {
  const auto afterASecond = [](int frames) {
    float value = 0, velocity = 0;
    for (int i = 0; i < frames; ++i)
      value = SmoothDamp(value, 10.0f, velocity, 0.5f, 1.0f / frames);
    return value;
  };
  // Three long steps and sixty short ones must agree. The value matches a critically damped
  // spring, 10 * (1 - 5 * e^-4) = 9.084.
  EXPECT_NEAR(afterASecond(3), 9.08f, 0.01f);
  EXPECT_NEAR(afterASecond(60), 9.08f, 0.01f);
}

}  // namespace
}  // namespace vorn

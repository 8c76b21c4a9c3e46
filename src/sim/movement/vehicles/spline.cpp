/*
 * Evaluates a curve from four neighbouring points and a place t between the middle two. Near the
 * ends of a path some neighbours do not exist: one variant repeats the end points, the other
 * extends the end segment in a straight line. Values and derivatives use the same choice of
 * points, so they describe the same curve.
 */
#include "sim/movement/vehicles/spline.h"

#include <algorithm>
#include <cmath>

#include "foundation/math/rounding.h"

namespace vorn::Spline {
namespace {

// The four points that shape a segment, from p1 at t = 0 to p2 at t = 1, and a place on it.
template <class Point>
struct Place {
  // The curve passes through its middle points: at t = 0 only p1 is left, and at t = 1 everything
  // but p2 cancels out.
  Point Value() const {
    const float t2 = t * t;
    const float t3 = t2 * t;
    const Point quadratic = ((p0 * 2.0f - p1 * 5.0f) + p2 * 4.0f) - p3;
    const Point cubic = ((p1 * 3.0f - p0) - p2 * 3.0f) + p3;
    return (((p1 * 2.0f + (p2 - p0) * t) + quadratic * t2) + cubic * t3) * 0.5f;
  }

  // This is the change per segment of progress, not per tile, so longer segments give longer
  // vectors.
  Point Derivative() const {
    const Point linear = ((p0 * 2.0f - p1 * 5.0f) + p2 * 4.0f) - p3;
    const Point quadratic = (p3 - p0) * 1.5f + (p1 - p2) * 4.5f;
    return ((p2 - p0) * 0.5f + linear * t) + quadratic * (t * t);
  }

  Point p0, p1, p2, p3;
  float t = 0;
};

int64_t SegmentOf(float progress) {
  // Flooring first keeps t from going negative: a progress of -0.3 gives segment -1 and t = 0.7,
  // where plain truncation would give segment 0.
  return TruncateToInt(std::floor(progress));
}

template <class Point>
Place<Point> Clamped(std::span<const Point> path, float progress) {
  if (path.empty()) return {};
  const auto at = [&](int64_t index) {
    return path[static_cast<size_t>(std::clamp<int64_t>(index, 0, std::ssize(path) - 1))];
  };
  const int64_t segment = SegmentOf(progress);
  return {at(segment - 1), at(segment), at(segment + 1), at(segment + 2),
          progress - static_cast<float>(segment)};
}

Place<Vector3> Extended(std::span<const Vector3> path, float progress, float undershoot,
                        float overshoot) {
  Place<Vector3> place = Clamped(path, progress);
  const Vector3 chord = place.p2 - place.p1;
  const int64_t segment = SegmentOf(progress);
  if (segment < 1) place.p0 = place.p1 - chord * undershoot;
  // In a path of four points, progress 2.5 lies in segment 2, which has no point after its end, so
  // one is made up; segment 1 still has a real one.
  if (segment + 2 >= std::ssize(path)) place.p3 = place.p2 + chord * overshoot;
  return place;
}

}  // namespace

Vector2 CatmullRom(std::span<const Vector2> path, float progress) {
  return Clamped(path, progress).Value();
}

Vector3 CatmullRomWithOvershoot(std::span<const Vector3> path, float progress,
                                float linearUndershoot, float linearOvershoot) {
  return Extended(path, progress, linearUndershoot, linearOvershoot).Value();
}

Vector3 CatmullRomDerivativeWithOvershoot(std::span<const Vector3> path, float progress,
                                          float linearUndershoot, float linearOvershoot) {
  return Extended(path, progress, linearUndershoot, linearOvershoot).Derivative();
}

}  // namespace vorn::Spline

// Catmull-Rom curves through a list of points, for vehicles, shuttles and views. `progress` counts
// segments, whatever their length: 1.5 is half way from the second point to the third. Recorded
// battles depend on the order of the arithmetic.
#pragma once

#include <cstdint>
#include <span>
#include <vector>

#include "foundation/math/vector2.h"

namespace vorn::Spline {

// ---- One segment, from p1 at t = 0 to p2 at t = 1. Point is float, Vector2 or Vector3 ----

template <class Point>
Point CatmullRom(Point p0, Point p1, Point p2, Point p3, float t) {
  const float t2 = t * t;
  const float t3 = t2 * t;
  const Point quadratic = ((p0 * 2.0f - p1 * 5.0f) + p2 * 4.0f) - p3;
  const Point cubic = ((p1 * 3.0f - p0) - p2 * 3.0f) + p3;
  return (((p1 * 2.0f + (p2 - p0) * t) + quadratic * t2) + cubic * t3) * 0.5f;
}

template <class Point>
Point CatmullRomDerivative(Point p0, Point p1, Point p2, Point p3, float t) {
  const Point linear = ((p0 * 2.0f - p1 * 5.0f) + p2 * 4.0f) - p3;
  const Point quadratic = (p3 - p0) * 1.5f + (p1 - p2) * 4.5f;
  return ((p2 - p0) * 0.5f + linear * t) + quadratic * (t * t);
}

template <class Point>
Point CatmullRomSecondDerivative(Point p0, Point p1, Point p2, Point p3, float t) {
  const Point constant = ((p0 * 2.0f - p1 * 5.0f) + p2 * 4.0f) - p3;
  return (((p3 - p0) + (p1 - p2) * 3.0f) * 3.0f) * t + constant;
}

// ---- A whole path. One without points gives zero ----

// Beyond its ends the path is taken to repeat its end points.
Vector2 CatmullRom(std::span<const Vector2> path, float progress);
Vector3 CatmullRom(std::span<const Vector3> path, float progress);
Vector3 CatmullRomDerivative(std::span<const Vector3> path, float progress);
Vector3 CatmullRomSecondDerivative(std::span<const Vector3> path, float progress);

// As if it went on straight before its start and after its end, by so many lengths of the segment.
Vector2 CatmullRomWithOvershoot(std::span<const Vector2> path, float progress,
                                float linearUndershoot, float linearOvershoot);
Vector3 CatmullRomWithOvershoot(std::span<const Vector3> path, float progress,
                                float linearUndershoot, float linearOvershoot);
Vector3 CatmullRomDerivativeWithOvershoot(std::span<const Vector3> path, float progress,
                                          float linearUndershoot, float linearOvershoot);
Vector3 CatmullRomSecondDerivativeWithOvershoot(std::span<const Vector3> path, float progress,
                                                float linearUndershoot, float linearOvershoot);

// Round and round the points from `firstLoopElement` on.
Vector2 CatmullRomLoop(std::span<const Vector2> path, float progress, int32_t firstLoopElement);

// ---- `subdivs` samples for each point of a line, and one more. Empty for too few of either ----
std::vector<Vector2> Subdivide(std::span<const Vector2> line, int32_t subdivs);
std::vector<Vector2> SubdivideDerivative(std::span<const Vector2> line, int32_t subdivs);

}  // namespace vorn::Spline

#include "sim/movement/vehicles/spline.h"

#include <algorithm>
#include <cmath>

#include "foundation/math/rounding.h"

namespace vorn::Spline {
namespace {

// The four points that shape a segment, and a place on it.
template <class Point>
struct Place {
  Point Value() const { return CatmullRom(p0, p1, p2, p3, t); }
  Point Derivative() const { return CatmullRomDerivative(p0, p1, p2, p3, t); }
  Point SecondDerivative() const { return CatmullRomSecondDerivative(p0, p1, p2, p3, t); }

  Point p0, p1, p2, p3;
  float t = 0;
};

int64_t SegmentOf(float progress) {
  return TruncateToInt(std::floor(progress));
}

template <class Point>
Place<Point> OnSegment(std::span<const Point> path, int64_t segment, float t) {
  if (path.empty()) return {};
  const auto at = [&](int64_t index) {
    return path[static_cast<size_t>(std::clamp<int64_t>(index, 0, std::ssize(path) - 1))];
  };
  return {at(segment - 1), at(segment), at(segment + 1), at(segment + 2), t};
}

template <class Point>
Place<Point> Clamped(std::span<const Point> path, float progress) {
  const int64_t segment = SegmentOf(progress);
  return OnSegment(path, segment, progress - static_cast<float>(segment));
}

template <class Point>
Place<Point> Extended(std::span<const Point> path, float progress, float undershoot,
                      float overshoot) {
  Place<Point> place = Clamped(path, progress);
  const Point chord = place.p2 - place.p1;
  const int64_t segment = SegmentOf(progress);
  if (segment < 1) place.p0 = place.p1 - chord * undershoot;
  if (segment + 2 >= std::ssize(path)) place.p3 = place.p2 + chord * overshoot;
  return place;
}

// `subdivs` samples of each segment, the one from the last point to itself included.
template <class Sample>
std::vector<Vector2> SampleSegments(std::span<const Vector2> line, int32_t subdivs, Sample sample) {
  std::vector<Vector2> samples;
  samples.reserve(line.size() * static_cast<size_t>(subdivs) + 1);
  const float step = 1 / static_cast<float>(subdivs);
  for (int64_t segment = 0; segment < std::ssize(line); ++segment) {
    Place<Vector2> place = OnSegment(line, segment, 0);
    for (int32_t i = 0; i < subdivs; ++i, place.t += step) samples.push_back(sample(place));
  }
  return samples;
}

}  // namespace

Vector2 CatmullRom(std::span<const Vector2> path, float progress) {
  return Clamped(path, progress).Value();
}

Vector3 CatmullRom(std::span<const Vector3> path, float progress) {
  return Clamped(path, progress).Value();
}

Vector3 CatmullRomDerivative(std::span<const Vector3> path, float progress) {
  return Clamped(path, progress).Derivative();
}

Vector3 CatmullRomSecondDerivative(std::span<const Vector3> path, float progress) {
  return Clamped(path, progress).SecondDerivative();
}

Vector2 CatmullRomWithOvershoot(std::span<const Vector2> path, float progress,
                                float linearUndershoot, float linearOvershoot) {
  return Extended(path, progress, linearUndershoot, linearOvershoot).Value();
}

Vector3 CatmullRomWithOvershoot(std::span<const Vector3> path, float progress,
                                float linearUndershoot, float linearOvershoot) {
  return Extended(path, progress, linearUndershoot, linearOvershoot).Value();
}

Vector3 CatmullRomDerivativeWithOvershoot(std::span<const Vector3> path, float progress,
                                          float linearUndershoot, float linearOvershoot) {
  return Extended(path, progress, linearUndershoot, linearOvershoot).Derivative();
}

Vector3 CatmullRomSecondDerivativeWithOvershoot(std::span<const Vector3> path, float progress,
                                                float linearUndershoot, float linearOvershoot) {
  return Extended(path, progress, linearUndershoot, linearOvershoot).SecondDerivative();
}

Vector2 CatmullRomLoop(std::span<const Vector2> path, float progress, int32_t firstLoopElement) {
  if (firstLoopElement < 0 || firstLoopElement >= std::ssize(path)) return {};
  const auto loop = path.subspan(static_cast<size_t>(firstLoopElement));
  const int64_t count = std::ssize(loop);
  const auto at = [&](int64_t index) {
    return loop[static_cast<size_t>((index % count + count) % count)];
  };
  const int64_t segment = SegmentOf(progress);
  return CatmullRom(at(segment - 1), at(segment), at(segment + 1), at(segment + 2),
                    progress - static_cast<float>(segment));
}

std::vector<Vector2> Subdivide(std::span<const Vector2> line, int32_t subdivs) {
  if (line.empty() || subdivs < 1) return {};
  auto points = SampleSegments(line, subdivs, [](const auto& place) { return place.Value(); });
  points.push_back(line.back());
  return points;
}

std::vector<Vector2> SubdivideDerivative(std::span<const Vector2> line, int32_t subdivs) {
  if (line.size() < 2 || subdivs < 1) return {};
  auto slopes = SampleSegments(line, subdivs, [](const auto& place) { return place.Derivative(); });
  slopes.emplace_back();  // beyond the last point the curve rests
  return slopes;
}

}  // namespace vorn::Spline

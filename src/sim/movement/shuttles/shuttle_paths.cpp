/*
 * Fits authored curves to given points and reads places and poses off them. The Prepare functions
 * turn an authored path into points, and those are what the evaluating functions expect: they map
 * a ratio to a position along a Catmull-Rom spline. Positions stay in the axes of the simulation,
 * while an orientation is built in those of the scene, with height swapped into y.
 */
#include "sim/movement/shuttles/shuttle_paths.h"

#include <algorithm>

#include "config/features/game_features.h"
#include "config/operations/config_values.h"
#include "sim/movement/vehicles/spline.h"

namespace vorn::ShuttlePaths {
namespace {

// An offset of 2 in an authored span of 8 becomes 5 in a span of 20. An authored span of 0 would
// divide by zero.
float Stretch(float offset, float authoredSpan, float span) {
  return authoredSpan == 0 ? 0 : span * (offset / authoredSpan);
}

// Counts in points, not in length: with 5 points a ratio of 0.5 gives 2, the middle one.
float Progress(std::span<const Vector3> path, float ratio) {
  const float last = static_cast<float>(path.size()) - 1;
  return std::min(last, last * ratio);
}

// In the scene, and of length 1.
Vector3 PitchedForward(Vector3 ahead, float pitchScale) {
  Vector3 forward{ahead.x, ahead.y, 0};
  if (pitchScale > 0) {
    forward = Normalized(ahead);
    // Steep slopes are damped: a z of 0.5 becomes 0.375 before scaling, but 0.9 only 0.171.
    forward.z = pitchScale * (forward.z - forward.z * (forward.z * forward.z));
  }
  return SwapYZ(Normalized(forward));
}

}  // namespace

std::vector<Vector3> PreparePath(Authored path, Vector3 origin) {
  std::vector<Vector3> points;
  for (const config::Vector3f& point : path) points.push_back(origin + ToMavelVector(point));
  return points;
}

std::vector<Vector3> PrepareCutoverPath(Authored path, Vector3 start, Vector3 end) {
  if (path.empty()) return {};
  const Vector3 first = ToMavelVector(path.front());
  const Vector3 authoredSpan = ToMavelVector(path.back()) - first;
  const Vector3 span = end - start;

  std::vector<Vector3> points;
  for (const config::Vector3f& point : path) {
    const Vector3 offset = ToMavelVector(point) - first;
    points.push_back(start + Vector3{Stretch(offset.x, authoredSpan.x, span.x),
                                     Stretch(offset.y, authoredSpan.y, span.y),
                                     Stretch(offset.z, authoredSpan.z, span.z)});
  }
  return points;
}

std::vector<Vector3> PrepareCutoverPath(Authored path, Vector3 start, Vector3 end, size_t cutover) {
  std::vector<Vector3> points;
  for (const config::Vector3f& point : path) {
    // The size so far is the index of this point. The offset switches between two neighbours, so
    // the segment that joins them absorbs the whole difference.
    const Vector3 offset = points.size() < cutover ? start - ToMavelVector(path.front())
                                                   : end - ToMavelVector(path.back());
    points.push_back(ToMavelVector(point) + offset);
  }
  return points;
}

Vector3 Evaluate(std::span<const Vector3> path, float ratio) {
  return Spline::CatmullRomWithOvershoot(path, Progress(path, ratio), 1, 1);
}

Vector3 EvaluateDeriv(std::span<const Vector3> path, float ratio) {
  return Spline::CatmullRomDerivativeWithOvershoot(path, Progress(path, ratio), 1, 1);
}

Quaternion GetPathOrientation(const GameFeatures& tunables, std::span<const Vector3> path,
                              float ratio) {
  const float cooldown = tunables.Shuttle_FinalCooldown;
  const float lookahead = tunables.Shuttle_LookaheadByRatio;
  // With a cooldown of 0.1 this is 1 up to a ratio of 0.8, 0.5 at 0.85 and 0 from 0.9 on.
  const float weight = std::clamp(((1 - cooldown) - ratio) / cooldown, 0.0f, 1.0f);

  const Vector3 here = Evaluate(path, ratio);
  const Vector3 ahead = Evaluate(path, lookahead + ratio) - here;
  const Vector3 forward = PitchedForward(ahead, weight * tunables.Shuttle_PitchScale);

  Vector3 up = kViewUp;
  if (const float bank = weight * tunables.Shuttle_BankScale; bank > 0) {
    const Vector3 further = Evaluate(path, (lookahead + lookahead) + ratio) - here;
    const float turn = Dot(Normalized(further), Normalized(Vector3{ahead.y, -ahead.x, 0}));
    // Leans towards the side to which the curve bends. On a straight stretch `turn` is 0 and up
    // stays vertical.
    up = Normalized(up + (Vector3{forward.z, 0, -forward.x} * turn) * bank);
  }
  return LookRotation(forward, up);
}

}  // namespace vorn::ShuttlePaths

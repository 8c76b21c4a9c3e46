/*
 * Turns flown time into a place on a curve. Tick works out the share of the whole flight and the
 * share of the rest, and Next of each path gives the shape: the straight one uses the rest, the
 * rocket the whole, the parabola both.
 */
#include "view/projectiles/projectile_path.h"

#include <algorithm>
#include <cmath>

#include "engine/scene/scene.h"
#include "records/config/combat.h"
#include "sim/movement/vehicles/spline.h"

namespace vorn {

void ProjectilePath::Tick(SceneObject& object, float totalSeconds, float flownSeconds) {
  // While the world is paused the time since its last tick grows, and afterwards it starts anew.
  const float share =
      totalSeconds > 0 ? std::clamp(flownSeconds / totalSeconds, share_, 1.0f) : 1.0f;
  // Going from 0.5 to 0.6 of the flight is 0.1 / 0.5 = 0.2 of the rest, so a path arrives on time
  // even if its end moves. At 1 nothing is left to divide by.
  const float step = share_ < 1 ? (share - share_) / (1 - share_) : 1;
  const Vector3 before = std::exchange(position_, Next(position_, share, step));
  share_ = share;

  object.SetPosition(position_);
  // Without a move there is no direction to look in.
  if (dontApplyRotation || NearlyEqual(before, position_)) return;
  object.SetRotation(TailUp(LookRotation(position_ - before)));
}

Vector3 ProjectilePathStraight::Next(Vector3 position, float /*share*/, float step) const {
  return Lerp(position, end_, step);
}

// ---- Parabolic ----

ProjectilePathParabolic::ProjectilePathParabolic(Vector3 start, Vector3 end, float focusHeight)
    : ProjectilePathStraight(start, end), startHeight_(start.y), endHeight_(end.y) {
  const bool isUpright = start.x == end.x && start.z == end.z;
  // From height 2 to 0 with a focus of 5 the bulge is 4. The factor in Next is 0 at both ends and
  // 1 half way.
  bulge_ = isUpright ? 0 : focusHeight - (start.y + end.y) / 2;
}

Vector3 ProjectilePathParabolic::Next(Vector3 position, float share, float step) const {
  Vector3 next = ProjectilePathStraight::Next(position, share, step);
  next.y = std::lerp(startHeight_, endHeight_, share) + bulge_ * 4 * share * (1 - share);
  return next;
}

// ---- Rocket ----

ProjectilePathRocket::ProjectilePathRocket(Vector3 start, Vector3 end,
                                           const config::FlightPathRocket& shape, float peakHeight)
    : ProjectilePath(start), points_{start} {
  const float length = Distance(start, end);
  float rise = shape.riseDistance, drop = shape.dropDistance;
  // Too short for both: with rise 4, drop 8 and length 6 the peak halves, and each takes 3.
  if (length < rise + drop) {
    peakHeight *= length / (rise + drop);
    rise = drop = length / 2;
  }

  const auto wobble = [&] { return Scene::Current().chance.Shake(0, shape.variance); };
  // A length of 3.2 gives 4 stretches, with 3 points between the ends.
  const float stretches = std::ceil(length);
  for (float i = 1; i < stretches; ++i) {
    const float gone = length * i / stretches, left = length - gone;
    const float lift = gone < rise ? gone / rise : left < drop ? left / drop : 1;
    const Vector3 aside{wobble(), lift * (peakHeight + wobble()), wobble()};
    points_.push_back(Lerp(start, end, i / stretches) + aside);
  }
  points_.push_back(end);
}

Vector3 ProjectilePathRocket::Next(Vector3 /*position*/, float share, float /*step*/) const {
  const auto stretches = static_cast<float>(points_.size() - 1);
  return Spline::CatmullRomWithOvershoot(points_, share * stretches, 1, 1);
}

}  // namespace vorn

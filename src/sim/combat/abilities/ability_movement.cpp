/*
 * Moves the caster in a straight line to a goal that Start fixes once, with the time it takes at
 * the given speed; Tick then steps towards it until that time is up, even if the target walks away
 * meanwhile.
 */
#include "sim/combat/abilities/ability_movement.h"

#include "sim/movement/entity_navigation.h"
#include "sim/movement/paths/path_shaping.h"
#include "sim/world/entity/entity_position.h"

namespace vorn {

bool AbilityMovement::Start(float speedMultiplier, float distance) {
  if (!navigation_) return false;
  goal_ = FindGoal(distance);
  if (distance >= 0) navigation_->Position().FacePosition(goal_);
  speed_ = GetSpeed(&navigation_->Entity().Template()) * speedMultiplier;
  // 3 tiles at 2 tiles/s last 1.5 s. Without speed or distance the time is 0, and Start reports no
  // move.
  secondsLeft_ = speed_ > 0 ? navigation_->Position().GetDistance(goal_) / speed_ : 0;
  return Moving();
}

// On the map, and as high as the caster is.
Vector3 AbilityMovement::FindGoal(float distance) const {
  const Vector3 start = navigation_->CenterPosition();
  Vector3 goal = start;
  if (distance < 0) {
    goal = start + navigation_->Position().Facing() * distance;
  } else if (const TileEntity* target = navigation_->TargetEntity()) {
    // By the square, as configs are made for: it covers `distance` only from 10 tiles away.
    const float gapSquared = SqrMagnitude(start - target->CenterPosition());
    // For a distance of 2, a gap of 10 gives 2 / 100 * 10 = 0.2 of the way, or 2 tiles; a gap of
    // 20 gives 0.05, or 1 tile.
    if (gapSquared > 0) goal = Lerp(start, target->CenterPosition(), distance / gapSquared * 10);
  }
  return ToVector3(ClampToMap(ToVector2(goal), navigation_->Tiles()), start.z);
}

void AbilityMovement::Tick(float deltaTime) {
  const Vector3 way = goal_ - navigation_->CenterPosition();
  // Holds the step of this tick, not a speed per second, and is cut to the way left so that the
  // caster doesn't overshoot.
  navigation_->velocity = ClampMagnitude(way, speed_ * deltaTime);
  navigation_->Position().Translate(navigation_->velocity);
  secondsLeft_ -= deltaTime;
}

}  // namespace vorn

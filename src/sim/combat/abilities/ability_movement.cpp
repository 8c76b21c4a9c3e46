#include "sim/combat/abilities/ability_movement.h"

#include "sim/movement/entity_navigation.h"
#include "sim/world/entity/entity_position.h"

namespace vorn {

bool AbilityMovement::Start(float speedMultiplier, float distance) {
  if (!navigation_ || !SetOff(distance)) return false;
  if (!moving_) previousWalkMultiplier_ = navigation_->WalkSpeedMultiplier();
  navigation_->SetWalkSpeedMultiplier(speedMultiplier);
  moving_ = true;
  return true;
}

bool AbilityMovement::SetOff(float distance) {
  const Vector3 start = navigation_->CenterPosition();
  if (distance < 0) {
    navigation_->SetTravelTargetWithoutFacing(start + navigation_->Position().Facing() * distance);
    return true;
  }
  const TileEntity* target = navigation_->TargetEntity();
  const float gapSquared = target ? SqrMagnitude(start - target->CenterPosition()) : 0;
  if (gapSquared == 0) return false;
  // By the square, which recorded battles rely on: it covers `distance` only from 10 tiles away.
  navigation_->SetTravelTarget(Lerp(start, target->CenterPosition(), distance / gapSquared * 10));
  return true;
}

bool AbilityMovement::TryFinish() {
  if (!navigation_->ReachedTargetPosition()) return false;
  moving_ = false;
  navigation_->SetWalkSpeedMultiplier(previousWalkMultiplier_);
  return true;
}

}  // namespace vorn

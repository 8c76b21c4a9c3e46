/*
 * Supplies the range checks, courses and shots for techniques that drive a vehicle along a path
 * and cast from it. Subclasses choose the target and decide in each step whether to drive or fire.
 * The offset set by AimAtLocation is shared by all of it: it shifts the point that is driven to,
 * measured and cast at, and it stays when the target changes.
 */
#include "sim/movement/techniques/firing_vehicle_navigation.h"

#include <algorithm>

#include "records/config/combat.h"
#include "sim/combat/abilities/entity_abilities.h"
#include "sim/world/entity/entity_position.h"

namespace vorn {
namespace {

const config::FloatRange* RangeOf(const config::AbilityTemplate* ability) {
  return ability ? ability->range.get() : nullptr;
}

}  // namespace

FiringVehicleNavigation::FiringVehicleNavigation(TileEntity& entity,
                                                 const config::TechniqueTemplate& technique)
    : TechniqueNavigation(technique), vehicle_(entity) {
  vehicle_.SetTechnique(&technique);
}

std::optional<Vector3> FiringVehicleNavigation::GetTechniqueTarget() const {
  if (!TargetEntity()) return std::nullopt;
  return TargetEntity()->CenterPosition() + targetOffset_;
}

void FiringVehicleNavigation::AimAtLocation(Vector3 point, bool newTarget) {
  // For a target at (10, 10) and a point at (12, 10) the offset is (2, 0); if the target moves to
  // (20, 5), the aim moves to (22, 5).
  targetOffset_ = point - TargetEntity()->CenterPosition();
  vehicle_.SetTargetPosition(point, newTarget);
}

// ---- Range ----

bool FiringVehicleNavigation::UsesUnifiedRange() const {
  return World().IsFeatureEnabled(ClientFeatureType::UnifiedRangeCheck);
}

float FiringVehicleNavigation::GapToTarget() const {
  // Negative when the two bodies overlap.
  return Position().GetDistance(*TargetEntity()) - GetRadiusOfEntityAndTarget();
}

bool FiringVehicleNavigation::IsTooCloseByOldRules() const {
  const config::FloatRange* range = RangeOf(Ability());
  // With centres 4 apart and radii adding up to 1.5 the gap is 2.5, too close for a minimum of 3.
  // Without a range nothing is too close.
  return range && range->min > GapToTarget();
}

// From the unit's centre, and without its range multiplier.
bool FiringVehicleNavigation::IsInRangeByOldRules(Vector3 point) const {
  const config::FloatRange* range = RangeOf(Ability());
  // No range, or a maximum of zero or less, means no limit. Otherwise both ends of the range count
  // as inside.
  if (!range || !(range->max > 0)) return true;
  const float distance = Position().GetDistance(point);
  return !(distance < range->min) && distance <= range->max;
}

bool FiringVehicleNavigation::CanHitTarget() const {
  const Vector3 point = TargetEntity()->CenterPosition() + targetOffset_;
  const float radius = TargetEntity()->Position().PhysicalRadius();
  const bool inRange = UsesUnifiedRange()
                           ? Abilities().IsTargetInRangeForAbility(point, radius, Ability(), true)
                           : IsInRangeByOldRules(point);
  return inRange && CanCastAtTarget();
}

// ---- Driving ----

void FiringVehicleNavigation::SetCourse(bool standOff) {
  // targetPosition is kept without the offset, and only the vehicle is sent to the shifted point.
  // Whoever measures against targetPosition therefore measures to the unshifted one.
  targetPosition = standOff ? StandOffPoint() : TargetEntity()->CenterPosition();
  vehicle_.SetTargetPosition(targetPosition + targetOffset_);
}

// On the side of the target on which the unit is. The ability has a range, or it would be in it.
Vector3 FiringVehicleNavigation::StandOffPoint() const {
  const config::FloatRange& range = *Ability()->range;
  const float max = Abilities().GetMaxRange(&range);
  // For a range of 2 to 6 and radii adding up to 1.5 this is 5.5, which is kept; with radii adding
  // up to 3 it would be 7 and is cut to 6.
  const float wanted = GetRadiusOfEntityAndTarget() + (max + range.min) * 0.5f;
  // Not std::clamp: a range multiplier may bring the maximum below the minimum.
  const float standOff = wanted < range.min ? range.min : std::min(wanted, max);

  const Vector3 away = CenterPosition() - TargetEntity()->CenterPosition();
  const float distance = Magnitude(away);
  // On the very centre of the target there is no direction to back away in, and dividing by the
  // distance would fail, so the unit's facing decides.
  const Vector3 direction = distance > 0 ? away / distance : Position().Facing();
  return TargetEntity()->CenterPosition() + direction * standOff;
}

void FiringVehicleNavigation::Drive(float deltaTime) {
  // Nothing in this class clears it; the subclass has to do so at the start of each step.
  drivingThisTick_ = true;
  vehicle_.Drive(deltaTime);
  SetTravelling(!ReachedTargetPosition());
}

Vector3 FiringVehicleNavigation::GetProjectedViewPosInternal(float deltaTime) const {
  return drivingThisTick_ ? vehicle_.GetProjectedViewPosition(deltaTime)
                          : TechniqueNavigation::GetProjectedViewPosInternal(deltaTime);
}

}  // namespace vorn

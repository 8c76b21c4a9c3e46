/*
 * Drives a unit to where it can hit its target, fires a set number of shots and then waits out a
 * pause. Each tick updates the timers first and then does one of three things: it waits for a
 * running cast, drives on, or fires. Shots count once their cast completes, and the closing pause
 * begins only when all are done. A target that can no longer be targeted is replaced by a search
 * around the unit's present position.
 */
#include "sim/movement/techniques/entity_gunner_navigation.h"

#include "config/game_data.h"
#include "records/config/combat.h"
#include "sim/combat/abilities/entity_abilities.h"

namespace vorn {

EntityGunnerNavigation::EntityGunnerNavigation(TileEntity& entity,
                                               const config::TechniqueGunner& technique)
    : FiringVehicleNavigation(entity, technique),
      technique_(technique),
      fireCountdown_(technique.delayBeforeFiring),
      endCountdown_(technique.delayAfterFiring) {}

void EntityGunnerNavigation::StartTechnique(Vector3 chosenPoint) {
  FindSpecialAttackTarget(chosenPoint);
  // Aims at the chosen point itself, but only once a target has been found.
  if (technique_.targetsLocation && TargetEntity() && !IsDefender()) {
    AimAtLocation(chosenPoint, /*newTarget=*/false);
  }
}

void EntityGunnerNavigation::FindSpecialAttackTarget(Vector3 around) {
  const TileEntity* target = FindAndSetSpecialTarget(SearchAround(around));
  if (!target) return;

  bool standOff = false;
  bool backsAway = false;
  if (UsesUnifiedRange()) {
    const RangeDetails range =
        Abilities().IsTargetInRangeForAbility(target, Ability(), RangeDetails::InRange);
    // Too close counts as standing off just as too far does, but only too close makes it back
    // away.
    standOff = range != RangeDetails::InRange;
    backsAway = range == RangeDetails::TooClose;
  } else {
    standOff = IsTooCloseByOldRules();
  }
  // A target already in range leaves the flag as it was.
  if (standOff && !Entity().TemplateAsCombiner()) reversing_ = backsAway;
  SetCourse(standOff);
}

void EntityGunnerNavigation::Tick(float deltaTime) {
  // Runs before driving, so it measures the movement of the tick before. The timers also come
  // first so that a delay that ends in this tick already allows a shot.
  TickIdleTime(deltaTime);
  CountDown(fireCountdown_, deltaTime);
  if (HasFiredAll()) CountDown(endCountdown_, deltaTime);
  ApplyNavigation(deltaTime);
}

void EntityGunnerNavigation::TickIdleTime(float deltaTime) {
  const float leeway = World().Data().WorldConfig().gunnerTechniquieStuckMaxDistance;
  // The leeway is per tick: moving that far within one, or having no targetable target, resets the
  // time to 0.
  const bool idle =
      HasTargetableTarget() && SqrMagnitude(CenterPosition() - lastPosition_) < leeway * leeway;
  idleTime_ = idle ? idleTime_ + deltaTime : 0;
  lastPosition_ = CenterPosition();
}

void EntityGunnerNavigation::ApplyNavigation(float deltaTime) {
  drivingThisTick_ = false;
  if (!HasTargetableTarget()) FindSpecialAttackTarget(CenterPosition());
  if (Busy()) return;

  // While it could hit but the first delay still runs, it neither drives nor fires.
  if (!ShouldCastNow()) {
    Drive(deltaTime);
  } else if (fireCountdown_ <= 0 && !HasFiredAll()) {
    Fire();
  }
}

bool EntityGunnerNavigation::ShouldCastNow() const {
  const bool stuck = idleTime_ > World().Data().WorldConfig().gunnerTechniquieStuckTimeout;
  // Being stuck replaces the ability to hit, never the target itself.
  return TargetEntity() && (CanHitTarget() || stuck);
}

bool EntityGunnerNavigation::HasFiredAll() const {
  // Compared as floats, so a fractional number rounds up: 2.5 takes three shots.
  return static_cast<float>(numHitsDone_) >= technique_.numHits;
}

Quaternion EntityGunnerNavigation::GetProjectedViewOrientationInternal(float deltaTime) const {
  const Quaternion ahead = FiringVehicleNavigation::GetProjectedViewOrientationInternal(deltaTime);
  // Only the view is turned about its vertical axis; the course is unaffected.
  return reversing_ ? ahead * Euler(0, 180, 0) : ahead;
}

}  // namespace vorn

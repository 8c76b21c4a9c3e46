/*
 * Runs two clocks and, in every step, first settles the target and then either waits, fires or
 * drives. The target found at the start is remembered, so that after a wall on the way has fallen
 * the hunt goes back to it; once it is lost, the nearest target takes its place. Range checks,
 * courses and driving come from the base class, whose helpers need a target, so the calls here are
 * made only behind a check for one.
 */
#include "sim/movement/techniques/entity_technique_mode_navigation.h"

#include <algorithm>

#include "records/config/combat.h"
#include "sim/combat/abilities/entity_abilities.h"
#include "sim/movement/paths/path_shaping.h"
#include "sim/world/entity/entity_position.h"
#include "sim/world/space/tile_map.h"

namespace vorn {
namespace {

// Counted from the start and not reset by a cast. A mode with a modeTime of 10 is complete before
// this matters; one of 20 fires regardless of distance in its last 5 seconds.
constexpr float kMaxActiveTime = 15;  // [s] after which it casts from any distance

}  // namespace

EntityTechniqueModeNavigation::EntityTechniqueModeNavigation(TileEntity& entity,
                                                             const config::TechniqueMode& technique)
    : FiringVehicleNavigation(entity, technique),
      technique_(technique),
      endCountdown_(technique.modeTime) {}

void EntityTechniqueModeNavigation::StartTechnique(Vector3 chosenPoint) {
  startingTarget_ = FindSpecialAttackTarget(chosenPoint);
  // A technique aimed at a place takes its target as found, without looking for walls, because the
  // offset from the target's centre is worked out from that very target. Otherwise a wall on the
  // route may take the target's place.
  if (technique_.targetsLocation) {
    SetTargetEntity(startingTarget_);
    if (TargetEntity()) AimAtLocation(chosenPoint, /*newTarget=*/true);
  } else {
    TryToTargetEntity(startingTarget_);
  }
  SetCourseForTarget();
}

void EntityTechniqueModeNavigation::Tick(float deltaTime) {
  activeTime_ += deltaTime;
  endCountdown_ -= deltaTime;
  ApplyNavigation(deltaTime);
}

void EntityTechniqueModeNavigation::ApplyNavigation(float deltaTime) {
  // Drive sets it again, so the projected view follows the vehicle only in steps that really
  // drove.
  drivingThisTick_ = false;
  // Comes first, so that the choice below is made for a target that still exists. It also runs
  // while the unit is busy, which lets it change targets during a cast.
  KeepOnHunting();
  if (Busy()) {
    SetTravelling(false);
  } else if (TargetEntity() && (CanHitTarget() || activeTime_ > kMaxActiveTime)) {
    Fire();
  } else {
    Drive(deltaTime);
  }
  // Stored last: in the next step HasStoppedShort compares it with the target chosen by then.
  previousTarget_ = TargetEntity();
}

bool EntityTechniqueModeNavigation::ReachedTargetPosition() const {
  const float targetRadius = TargetEntity() ? TargetEntity()->Position().PhysicalRadius() : 0;
  // Half of both radii together: for a target of radius 2 and a unit of radius 1, being within 1.5
  // tiles is enough. Without a target only the unit's own half counts.
  return Position().IsInRange(targetPosition,
                              0.5f * targetRadius + 0.5f * Position().PhysicalRadius());
}

// ---- The target ----

TileEntity* EntityTechniqueModeNavigation::FindSpecialAttackTarget(Vector3 around) {
  TargetSearch search = SearchAround(around);
  // Overrides what SearchAround derived from the ability.
  if (technique_.ignoreWallsAsTargets) search.wallsAreAThreat = false;
  return FindTargetForAbility(Ability(), search);
}

// That one, or the wall that stands in the way to it.
void EntityTechniqueModeNavigation::TryToTargetEntity(TileEntity* desired) {
  // Under the unified rules a target already in range can be hit from here, so no wall matters.
  // Under the older rules the route is searched for every target.
  const bool needsNoRoute =
      !desired ||
      (UsesUnifiedRange() && Abilities().IsTargetInRangeForAbility(desired, Ability(), true));
  TileEntity* wall = needsNoRoute ? nullptr : FindWallOnRouteTo(*desired);
  SetTargetEntity(wall ? wall : desired);
}

void EntityTechniqueModeNavigation::HuntNearestTarget() {
  TryToTargetEntity(FindSpecialAttackTarget(CenterPosition()));
  SetCourseForTarget();
}

void EntityTechniqueModeNavigation::KeepOnHunting() {
  // This may already replace a lost target, in which case the check below finds nothing to do.
  if (startingTarget_) ReturnToStartingTarget();
  if (HasLostTarget()) {
    startingTarget_ = nullptr;
    HuntNearestTarget();
  } else if (HasStoppedShort()) {
    SetCourseForTarget();
  }
}

void EntityTechniqueModeNavigation::ReturnToStartingTarget() {
  if (TargetEntity() == startingTarget_) {
    if (startingTarget_->Targetable()) return;
    startingTarget_ = nullptr;
    HuntNearestTarget();
  } else if (HasLostTarget()) {
    // The current target, such as a wall, is gone. The way to the starting target is searched
    // afresh, so the next wall on it may come first.
    if (startingTarget_->Targetable()) {
      TryToTargetEntity(startingTarget_);
    } else {
      HuntNearestTarget();
    }
  }
}

bool EntityTechniqueModeNavigation::HasLostTarget() const {
  // Being untargetable is not enough here; that is asked only of the starting target.
  return !TargetEntity() || TargetEntity()->IsRemoved();
}

// Its route has ended out of range. Not in the step in which it turns from a wall to something
// else.
bool EntityTechniqueModeNavigation::HasStoppedShort() const {
  if (!World().IsFeatureEnabled(ClientFeatureType::RegenrateTargetPositionIfStuckInTechniqueMode) ||
      !HasReachedEndOfPath()) {
    return false;
  }
  if (previousTarget_ && previousTarget_->IsWall() && previousTarget_ != TargetEntity()) {
    return false;
  }
  if (UsesUnifiedRange()) return !IsTargetInRange();
  // An ability without a range never counts as having stopped short. The gap can be measured
  // because KeepOnHunting has ruled out a missing target before.
  return Ability() && Ability()->range &&
         Abilities().GetMaxRange(Ability()->range.get()) < GapToTarget();
}

void EntityTechniqueModeNavigation::SetCourseForTarget() {
  // Under the unified rules the unit heads for the middle of its range whenever it is out of
  // range, too far or too close. Under the older rules it does so only when too close, and
  // otherwise drives at the target's centre.
  if (TargetEntity()) SetCourse(UsesUnifiedRange() ? !IsTargetInRange() : IsTooCloseByOldRules());
}

// ---- Walls in the way. The path that is searched here only serves to find them ----

TileEntity* EntityTechniqueModeNavigation::FindWallOnRouteTo(const TileEntity& target) {
  // Defenders, and techniques that ignore walls, go for the target itself.
  if (IsDefender() || technique_.ignoreWalls) return nullptr;
  const PathPoints path =
      paths_.Find(Entity(), target.CenterPosition(), {.firstPass = MustGoRightUp()}, Ability());
  return FindWallOnPath(CutShort(path, Entity(), nullptr, {.includeBuildings = true}), Tiles());
}

// Coming into range is not enough where it needs a line of sight.
bool EntityTechniqueModeNavigation::MustGoRightUp() const {
  if (World().IsFeatureEnabled(ClientFeatureType::PathingWithTechniqueMode)) {
    return Ability() && Ability()->requiresLineOfSight;
  }
  return TargetingAbility() ? TargetingAbility()->requiresLineOfSight
                            : Abilities().RequiresLineOfSight();
}

}  // namespace vorn

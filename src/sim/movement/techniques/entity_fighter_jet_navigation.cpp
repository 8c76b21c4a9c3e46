/*
 * Flies an air unit through an attack and back by appending points to the path of a cruising
 * sub-navigation. Each tick looks for a target if there is none, drives along the path and fires
 * when possible; shooting does not depend on where on the circle the unit is. Whenever the path
 * has been flown to its end, the next leg is chosen: another run while attacks remain, then the
 * way home, then completion. Completed casts count the attacks down, and a cancelled cast or a
 * lost target drops those that remain.
 */
#include "sim/movement/techniques/entity_fighter_jet_navigation.h"

#include "config/entities/troops.h"
#include "foundation/math/trigonometry.h"
#include "records/config/combat.h"
#include "sim/combat/abilities/entity_abilities.h"
#include "sim/world/entity/entity_position.h"
#include "sim/world/space/tile_map.h"

namespace vorn {
namespace {

constexpr int kLapsPerRun = 2;
// [radians] Recorded battles rest on these very digits, and on subtracting the step again and
// again.
constexpr float kFullTurn = 6.28319f;
// About 10 degrees, so some 36 points a lap.
constexpr float kLapStep = 0.174533f;
constexpr float kHalfTurn = 3.14159f;
constexpr float kFinalTurnStep = 0.0872f;

constexpr float kArrivalDistance = 0.75f;   // [tiles]
constexpr float kMinTimeFlyingHome = 0.1f;  // [s]
constexpr float kTimeBeforeBank = 0.5f;     // [s]
constexpr float kBankRate = 6;              // [radians/s]

// Horizontal and at a right angle: (1, 0, 0) gives (0, -1, 0).
Vector3 SideOf(Vector3 direction) {
  return Normalized(Vector3{direction.y, -direction.x, 0});
}

}  // namespace

EntityFighterJetNavigation::EntityFighterJetNavigation(TileEntity& entity,
                                                       const config::TechniqueAir& technique)
    : TechniqueNavigation(technique),
      technique_(technique),
      air_(entity),
      banking_(kBankRate),
      attacksToDo_(technique.numHits) {
  air_.SetTechnique(&technique);
}

void EntityFighterJetNavigation::StartTechnique(Vector3 chosenPoint) {
  startPos_ = CenterPosition();
  chosenPoint_ = chosenPoint;
  // Stays in force until EndTechnique() takes it back.
  Position().SetFlyingOverride(true);
}

void EntityFighterJetNavigation::EndTechnique() {
  Position().SetFlyingOverride(false);
}

std::optional<Vector3> EntityFighterJetNavigation::GetTechniqueTarget() const {
  return TechniqueNavigation::GetTechniqueTarget().value_or(chosenPoint_);
}

bool EntityFighterJetNavigation::ReachedTargetPosition() const {
  // Taking its own height for that of the target leaves only the horizontal distance to count.
  return Position().IsInRange({targetPosition.x, targetPosition.y, CenterPosition().z},
                              kArrivalDistance);
}

void EntityFighterJetNavigation::Tick(float deltaTime) {
  if (flyingHome_) flyingHomeTime_ += deltaTime;
  flightTime_ += deltaTime;

  if (attacksToDo_ > 0 && !TargetEntity()) AcquireTarget();
  const bool targetIsGone = TargetEntity() && TargetEntity()->IsRemoved();
  // A target that is gone ends the attack only if the abilities come up with no other. On the way
  // home it no longer matters.
  if (targetIsGone && !flyingHome_ && !Abilities().ReevaluateTarget(Ability())) BreakOff();

  ApplyNavigation(deltaTime);
  // Without a return to the start, the first open tile on the way home is enough.
  if (flyingHome_ && !technique_.returnToStartPos && IsOverOpenGround()) complete_ = true;
}

void EntityFighterJetNavigation::ApplyNavigation(float deltaTime) {
  if (!complete_) {
    air_.Drive(deltaTime);
    FireIfInRange();
  }
  if (!air_.TargetReached()) return;

  if (attacksToDo_ > 0) {
    InitStrafeRun();
  } else if (!flyingHome_) {
    // The last cast and a break-off start the way home themselves, so this is reached only by a
    // unit that had no attacks to do from the outset.
    StartFlyingHome();
  } else if (flyingHomeTime_ >= kMinTimeFlyingHome) {
    complete_ = true;
  }
}

// ---- The attack ----

void EntityFighterJetNavigation::AcquireTarget() {
  const TileEntity* target = FindAndSetSpecialTarget(SearchAround(chosenPoint_));
  if (!target) return;
  // Needs the target that the search has just set.
  InitStrafeRun();
  SetTravelTarget(ToVector3(ToVector2(target->CenterPosition()), technique_.flightHeight));
}

// Circles that begin beside the target and pass behind it first.
void EntityFighterJetNavigation::InitStrafeRun() {
  // The path stays as it is; the next tick searches again.
  if (!TargetEntity()) return;
  const Vector3 middle = TargetEntity()->CenterPosition();
  const Vector3 approach = middle - CenterPosition();
  const Vector3 side = SideOf(approach) * technique_.flightPathRadius;
  const Vector3 forward = Normalized(approach) * technique_.flightPathRadius;

  air_.CutPathAtCurrent();
  // The old path has been cut, so the new one has to begin where the unit is now.
  air_.AppendTargetPosition(CenterPosition());
  for (int lap = 0; lap < kLapsPerRun; ++lap) {
    for (float angle = kFullTurn; angle > 0; angle -= kLapStep) {
      // For an approach along +x with a radius of 3 and the target at the origin, a lap runs from
      // (0, -3) through (3, 0), (0, 3) and (-3, 0). The middle is not updated if the target moves
      // during a run.
      air_.AppendTargetPosition(middle + side * Cos(angle) - forward * Sin(angle));
    }
  }
}

void EntityFighterJetNavigation::FireIfInRange() {
  if (attacksToDo_ > 0 && !Busy() && TargetEntity() &&
      Abilities().IsTargetInRangeForAbility(TargetEntity(), Ability(), false) &&
      CanCastAtTarget()) {
    CastAtTarget();
  }
}

void EntityFighterJetNavigation::OnCastComplete(const CastData&) {
  // Counted when a cast completes, not when it begins, so a cancelled one uses up none.
  if (--attacksToDo_ <= 0) StartFlyingHome();
}

void EntityFighterJetNavigation::BreakOff() {
  if (flyingHome_) return;
  // Must be 0 before it turns home, or the next tick could acquire a target and replace the way
  // home with a new run.
  attacksToDo_ = 0;
  StartFlyingHome();
}

// ---- The way home ----

void EntityFighterJetNavigation::StartFlyingHome() {
  flyingHome_ = true;
  // First straight on by one radius, so that it does not turn on the spot.
  const Vector3 ahead = CenterPosition() + Position().Facing() * technique_.flightPathRadius;
  air_.CutPathAtCurrent();
  air_.AppendTargetPosition(ahead);
  if (!technique_.noFinalTurn) AppendFinalTurn(ahead);
  air_.AppendTargetPosition(startPos_);
}

// A half circle beyond the start, on the side towards which it is heading.
void EntityFighterJetNavigation::AppendFinalTurn(Vector3 ahead) {
  const float radius = technique_.flightPathRadius;
  const Vector3 toStart = startPos_ - CenterPosition();
  Vector3 sideways = SideOf(toStart);
  // For a facing of length 1, the side is kept only if the facing leans towards it by more than 1
  // / (2 * radius). Heading straight for the start or straight away from it therefore flips the
  // side.
  if (SqrMagnitude(CenterPosition() + sideways - ahead) > radius * radius) sideways = -sideways;

  const Vector3 side = sideways * radius;
  const Vector3 forward = Normalized(toStart) * radius;
  const Vector3 middle = startPos_ + side + forward;
  for (float angle = kHalfTurn; angle > 0; angle -= kFinalTurnStep) {
    // With the start at the origin, forward along +x, a radius of 2 and the side not flipped, it
    // runs from (2, -4) through (4, -2) to about (2, 0). The unit then reaches the start from
    // beyond it, heading back along -x.
    air_.AppendTargetPosition(middle - side * Cos(angle) + forward * Sin(angle));
  }
}

bool EntityFighterJetNavigation::IsOverOpenGround() const {
  const TilePosition below = Position().Tile();
  const TileContainer* tile = Tiles().Get(below.x, below.y);
  // Off the map there is no tile, and the unit flies on.
  return tile && !tile->GetBuilding() && !tile->GetWallSegment();
}

// ---- For views ----

Vector3 EntityFighterJetNavigation::GetProjectedViewPosInternal(float deltaTime) const {
  return air_.GetProjectedViewPositionAtHeight(deltaTime);
}

Quaternion EntityFighterJetNavigation::GetProjectedViewOrientationInternal(float deltaTime) const {
  const Quaternion level = TechniqueNavigation::GetProjectedViewOrientationInternal(deltaTime);
  const config::TroopIdentityTemplate* identity = GetTroopIdentity(Entity().TemplateAsTroop());
  // A unit without an identity banks as well.
  const bool banks = !(identity && identity->noBanking) && flightTime_ >= kTimeBeforeBank;
  return banks ? banking_.Lean(Entity(), level) : level;
}

}  // namespace vorn

/*
 * Moves the unit in a straight line to its target, without a path, and deals ramming damage on the
 * way. Each tick takes one step, then checks in turn for contact with the target, for a charge
 * that has become pointless and for walls and buildings underfoot. The charge ends through a
 * completed cast or through chargeIsOver_ being set directly; from then on only the final wait
 * runs down, and the technique is complete when it has.
 */
#include "sim/movement/techniques/entity_warrior_navigation.h"

#include <iterator>
#include <limits>

#include "foundation/collections/lists.h"
#include "foundation/math/rounding.h"
#include "records/config/combat.h"
#include "sim/combat/abilities/attack_data.h"
#include "sim/combat/effects/entity_effects.h"
#include "sim/combat/entity_technique.h"
#include "sim/world/entity/entity_position.h"
#include "sim/world/entity/entity_status.h"
#include "sim/world/space/tile_map.h"

namespace vorn {
namespace {

constexpr std::string_view kDamageType = "ram";
constexpr float kCrawlSpeed = 0.1f;     // [tiles/s] within the target's body
constexpr float kTouchDistance = 0.1f;  // [tiles] from a building's outline

}  // namespace

EntityWarriorNavigation::EntityWarriorNavigation(const config::TechniqueWarrior& technique)
    : TechniqueNavigation(technique), technique_(technique), endCountdown_(technique.finalWait) {}

void EntityWarriorNavigation::StartTechnique(Vector3 chosenPoint) {
  if (const TileEntity* target = FindAndSetSpecialTarget(SearchAround(chosenPoint))) {
    // Lies beyond the target's centre and serves for facing and for the projected view. The steps
    // themselves follow the target's current centre.
    targetPosition = PointBehindTarget();
    // Stays 0 without a target, which makes GetSpeedForDistance leave distances as they are.
    initialDistance_ = Position().GetDistance(*target);
  }
  Position().FacePosition({targetPosition.x, targetPosition.y, 0});
  Position().SetFlyingOverride(true);  // nothing pushes it aside
}

void EntityWarriorNavigation::EndTechnique() {
  // Needed besides OnCastComplete, since a charge can end without any cast.
  Position().SetFlyingOverride(false);
}

void EntityWarriorNavigation::OnCastComplete(const CastData&) {
  chargeIsOver_ = true;
  Position().SetFlyingOverride(false);
}

void EntityWarriorNavigation::Tick(float deltaTime) {
  const bool charging = !chargeIsOver_ && !Busy();
  SetTravelling(charging);
  // Looked at before the charge below, so the wait starts in the tick after the one that ended the
  // charge.
  if (chargeIsOver_) endCountdown_ -= deltaTime;
  if (!charging) return;

  if (CanCastAtTarget()) {
    Charge(*TargetEntity(), deltaTime);
  } else {
    chargeIsOver_ = true;
  }
}

void EntityWarriorNavigation::Charge(const TileEntity& target, float deltaTime) {
  // The step comes first, so the distance below is the one after moving, and contact is noticed in
  // the same tick.
  StepTowards(target, deltaTime);
  const float distance = Position().GetDistance(target);
  if (distance <= GetRadiusOfEntityAndTarget() && TreatAsUnit(target)) {
    SetTravelling(false);
    return CastAtTarget();
  }
  // A target that is rammed like a building doesn't end the charge by mere contact while it is
  // alive; the cast then comes from RamWhatIsUnderfoot.
  if (HasLostItsPoint(distance)) chargeIsOver_ = true;
  if (!IsDefender()) RamWhatIsUnderfoot();
}

// No further than to the target's body.
void EntityWarriorNavigation::StepTowards(const TileEntity& target, float deltaTime) {
  const Vector3 approach = target.CenterPosition() - CenterPosition();
  const float distance = Magnitude(approach);
  const float gap = distance - GetPhysicalRadius(&target.Template());
  lastSpeed_ = GetSpeedForDistance(distance);
  // At 5 tiles/s and a tick of 0.1 s the step would be 0.5 tiles; with a gap of 0.2 the speed
  // drops to 2, which ends exactly at the body. Inside the body the gap is negative, and the unit
  // crawls on towards the centre instead of being driven back out.
  if (lastSpeed_ * deltaTime > gap) {
    lastSpeed_ = gap / deltaTime;
    if (lastSpeed_ < 0) lastSpeed_ = kCrawlSpeed;
  }
  velocity = Normalized(approach) * lastSpeed_ * deltaTime;
  Position().Translate(velocity);
}

// Between the nearest entries of the table on either side; one for that very distance is passed
// over.
float EntityWarriorNavigation::GetSpeedForDistance(float distance) const {
  if (technique_.speedByDistance.empty()) return technique_.moveSpeed;
  // With an initial distance of 8, a remaining distance of 2 is looked up as 25.
  if (technique_.distancesArePercentages && initialDistance_ != 0) {
    distance = distance / initialDistance_ * 100;
  }

  struct Entry {
    float distance;
    float speed;
  };
  Entry farther{std::numeric_limits<float>::max(), technique_.moveSpeed};
  Entry nearer{std::numeric_limits<float>::lowest(), technique_.moveSpeed};
  for (const config::FloatPair& pair : technique_.speedByDistance) {
    if (pair.key > distance && pair.key < farther.distance) farther = {pair.key, pair.value};
    if (pair.key < distance && pair.key > nearer.distance) nearer = {pair.key, pair.value};
  }
  // The weight of the nearer entry. With speed 1 at distance 2 and speed 3 at distance 6, a
  // distance of 3 gives t = 0.75 and a speed of 3 * 0.25 + 0.75 * 1 = 1.5.
  const float t = (farther.distance - distance) / (farther.distance - nearer.distance);
  return Round(farther.speed * (1 - t) + t * nearer.speed, 3);
}

// Such a target is struck as soon as the two touch. The base's buildings are struck by ramming.
bool EntityWarriorNavigation::TreatAsUnit(const TileEntity& target) const {
  return target.IsUnit() || &target.Owner() != World().DefensiveOwner();
}

// It has reached a target that is dead, or the target has begun a technique of its own.
bool EntityWarriorNavigation::HasLostItsPoint(float distance) const {
  const TileEntity* target = TargetEntity();
  if (!target) return false;
  if (!target->Status().Alive() && distance <= GetRadiusOfEntityAndTarget()) return true;
  return !World().IsFeatureEnabled(ClientFeatureType::CanTargetIfTechniqueInProgress) &&
         target->Technique() && target->Technique()->TechniqueIsInProgress();
}

// A wall suffers in every tick that the unit spends on its tile, a building once.
void EntityWarriorNavigation::RamWhatIsUnderfoot() {
  const TileContainer* tile = Tiles().Get(CenterPosition());
  if (!tile) return;
  if (TileEntity* wall = tile->GetWallSegment()) Ram(*wall, technique_.pierceWallMultiplier);

  TileEntity* building = tile->GetBuilding();
  if (!building || Contains(buildingsHit_, &building->Status())) return;
  // Not recorded as hit yet, so it is looked at again in the next tick, when the unit may be
  // closer.
  if (building->Position().GetDistanceFromOuter(CenterPosition()) > kTouchDistance) return;

  // With numHits at 3, two buildings are rammed and the third sets off the cast. The cast goes to
  // the target even if another building set it off.
  if (building == TargetEntity() || std::ssize(buildingsHit_) + 1 == technique_.numHits) {
    // A building without targetable health is neither rammed nor recorded, so it doesn't use up
    // one of the hits.
    CastAtTarget();
  } else if (building->Status().TargetableHealth() > 0) {
    buildingsHit_.push_back(&building->Status());
    Ram(*building, technique_.pierceBuildingMultiplier);
  }
}

// For a share of the most that the strike can deal.
void EntityWarriorNavigation::Ram(TileEntity& victim, float multiplier) {
  const float strike = Ability()->damage ? Ability()->damage->max : 0;
  // A multiplier of 0.5, a maximum of 200 and a template multiplier of 1.2 make 120, before the
  // changes from effects are applied.
  const float damage = multiplier * strike * Entity().Template().damageMultiplier;
  const DamageChanges changes =
      Effects().CalculatePowerCoreDamage(victim, kDamageType, /*reflected=*/false);
  AttackData attack(&Entity(), &victim, changes.ApplyTo(damage), kDamageType, /*cameraShake=*/0);
  victim.Status().ReceiveAttack(attack);
}

Vector3 EntityWarriorNavigation::GetProjectedViewPosInternal(float deltaTime) const {
  if (Busy()) return Entity().ViewPosition();
  // Goes on at the speed of the last step but not past targetPosition: at 4 tiles/s and 0.2 s that
  // is 0.8 tiles, or 0.5 if no more are left.
  return SwapYZ(CenterPosition() +
                ClampMagnitude(targetPosition - CenterPosition(), lastSpeed_ * deltaTime));
}

}  // namespace vorn

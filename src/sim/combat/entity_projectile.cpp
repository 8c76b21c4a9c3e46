/*
 * Aims once, fixes the flight time from that, and then moves the projectile by one step per tick
 * until the time is up. Receiving a target runs Aim, SetStartVelocity and ConsiderMissing in that
 * order, since each builds on the travel target as it stands by then. A tick lets a mine rest, a
 * dodged shot drift, or the others fly. Its own ways out lead through RemoveProjectile, and
 * OnRemoved deals the payload, carries on the chain and tells listeners.
 */
#include "sim/combat/entity_projectile.h"

#include <cmath>

#include "foundation/math/rounding.h"
#include "foundation/math/trigonometry.h"
#include "foundation/time/world_time.h"
#include "records/config/combat.h"
#include "sim/combat/abilities/ability_caster.h"
#include "sim/world/entity/entity_position.h"
#include "sim/world/entity/entity_status.h"

namespace vorn {
namespace {

constexpr float kDegToRad = 0.0174533f;
constexpr float kOvershootOfMiss = 5;     // [tiles]
constexpr float kDodgeDistanceSq = 16;    // [tiles²] closer than this, a target sees it coming
constexpr float kDriftAfterDodge = 0.5f;  // [s]
constexpr float kMineDistanceSq = 1;      // [tiles²] closer than this, a mine comes to rest

// Either the value itself, or a draw from as far to either side of 0.
float Deviation(TileWorld& world, float value, bool fixed) {
  return fixed ? value : world.Random("EntityProjectile::Aim").Range(-value, value);
}

// Turns (1, 0) by 90 degrees into (0, 1); the height is dropped.
Vector3 RotatedOnGround(Vector3 v, float degrees) {
  const float radians = degrees * kDegToRad;
  const float cos = Cos(radians);
  const float sin = Sin(radians);
  return {v.x * cos - v.y * sin, v.x * sin + v.y * cos, 0};
}

}  // namespace

EntityProjectile* EntityProjectile::Of(const TileEntity& entity) {
  if (!entity.TemplateAsProjectile()) return nullptr;  // spares all others the cast
  return dynamic_cast<EntityProjectile*>(entity.Navigation());
}

void EntityProjectile::SetParent(TileEntity& parent) {
  EntityNavigation::SetParent(parent);
  template_ = parent.TemplateAsProjectile();
  // A chain that was joined beforehand is kept; only without one does a new chain begin.
  if (template_->chaining && !chain_) chain_ = &World().New<AttackChain>(*template_->chaining);
}

void EntityProjectile::SetSpawnPosition(Vector3 position) {
  spawnPosition_ = position;
  onUpdateSpawnPosition.Raise(position);
}

// ---- Aiming ----

void EntityProjectile::SetTargetEntity(TileEntity* value, bool soft, bool /*highPriority*/) {
  EntityNavigation::SetTargetEntity(value, soft, false);
  TileEntity* target = TargetEntity();
  if (!target) return;
  Aim(*target);
  SetStartVelocity();
  ConsiderMissing();
  if (chain_) chain_->AddTarget(*target);
}

// Off to a side, long or short, and scattered: as much of each as its template has.
void EntityProjectile::Aim(const TileEntity& target) {
  startPosition_ = CenterPosition();
  const Vector3 lineOfFire = target.CenterPosition() - startPosition_;

  if (template_->targetOffsetDegrees != 0) {
    const float degrees =
        Deviation(World(), template_->targetOffsetDegrees, template_->fixedDegree);
    aimOffset_ = RotatedOnGround(lineOfFire, degrees) - lineOfFire;
  }
  if (template_->targetOffsetLinear != 0) {
    float beyond = Deviation(World(), template_->targetOffsetLinear, template_->fixedLinear);
    const float distance = Magnitude(lineOfFire);
    // At a distance of 3, a draw of -5 becomes -2.4, which leaves 0.6 tiles of the way along the
    // line.
    if (beyond < 0 && distance < std::abs(beyond)) beyond = -0.8f * distance;  // never backwards
    aimOffset_ += Normalized(lineOfFire) * beyond;
  }
  if (template_->targetOffset > 0) {
    // Drawn apart from each other, so the scatter fills a square and not a circle.
    const float x = Deviation(World(), template_->targetOffset, /*fixed=*/false);
    const float y = Deviation(World(), template_->targetOffset, /*fixed=*/false);
    aimOffset_ += Vector3{x, y, 0};
  }
  AimAtOffsetFrom(target);
}

void EntityProjectile::AimAtOffsetFrom(const TileEntity& target) {
  UpdateTravelTarget(target.CenterPosition() + aimOffset_ + targetOffset_);
}

void EntityProjectile::UpdateTravelTarget(Vector3 position) {
  SetTravelTarget(position);
  onUpdateTravelTarget.Raise(position);
}

void EntityProjectile::SetStartVelocity() {
  SetTravelling(!NearlyEqual(targetPosition, startPosition_));
  // This is the step of one tick and no speed per second: at a speed of 8 and ticks of 0.05 s it
  // is 0.4 tiles long.
  velocity = StepFor(Constants::WORLD_DELTA_TIME);
  Position().FaceVector(velocity);
  // One without speed is there at once.
  const float speed = WalkSpeed();
  timeToTarget_ = speed > 0 ? Distance(startPosition_, targetPosition) / speed : 0;
  initialTimeToTarget_ = timeToTarget_;
}

// A miss comes down behind the target and to one side, after the time that a hit would take.
void EntityProjectile::ConsiderMissing() {
  TileRandom& random = World().Random("EntityProjectile::ConsiderMissing");
  if (!(random.Range(0.0f, 1.0f) < template_->missChance)) return;
  // Also ends the tracking in Fly, which would otherwise pull the aim back to the target.
  hasMissed_ = true;
  const Vector3 beyond = Normalized(targetPosition - CenterPosition()) * kOvershootOfMiss;
  Vector3 aside = Normalized(Cross(beyond, {0, 0, 1})) * random.GetValue(template_->missRadius);
  if (random.Range(0.0f, 1.0f) < 0.5f) aside = -aside;
  UpdateTravelTarget(targetPosition + beyond + aside);
}

// ---- Flight ----

void EntityProjectile::Tick(float deltaTime) {
  if (template_->isLandmine && LandmineHasArrived()) {
    RemoveAfter(template_->landmineExplodeTime, deltaTime);
  } else if (hasBeenDodged_) {
    Position().Translate(velocity);
    RemoveAfter(kDriftAfterDodge, deltaTime);
  } else if (TargetEntity()) {
    Fly(*TargetEntity(), deltaTime);
  }
}

bool EntityProjectile::LandmineHasArrived() {
  // Once set it stays, so a mine at rest never goes back to flying.
  if (SqrMagnitude(targetPosition - CenterPosition()) < kMineDistanceSq) landmineArrived_ = true;
  return landmineArrived_;
}

void EntityProjectile::Fly(TileEntity& target, float deltaTime) {
  // Announced once, and ahead of the move, with the place it is aimed at.
  if (!proximityTriggered_ &&
      timeToTarget_ < World().Tunables().Separation_ProjectileWithinProximityTimeToTarget) {
    proximityTriggered_ = true;
    Entity().ProjectileWithinProximity(CreateCastData(targetPosition));
  }

  const bool tracking =
      template_->projectileType == config::ProjectileType::Tracking && !hasMissed_;
  // Before the step, so that the step already uses the target's new place.
  if (tracking) AimAtOffsetFrom(target);
  ApplyNavigation(deltaTime);
  if (tracking && !hasCheckedDodge_) ConsiderDodge(target);
  if (Travelling()) return;

  // Closes the gap that the steps leave: a miss has a longer way in the same time, and a tracked
  // target may have moved off. A mine then stays, and the next tick finds it arrived.
  Position().SetCenterPosition(targetPosition);
  if (!template_->isLandmine) RemoveProjectile();
}

void EntityProjectile::ApplyNavigation(float deltaTime) {
  if (!Travelling()) return;
  timeToTarget_ -= deltaTime;
  // The step in which the time runs out is still taken: with 0.25 s left and ticks of 0.1 s there
  // are three more.
  SetTravelling(timeToTarget_ > 0);
  velocity = StepFor(deltaTime);
  Position().Translate(velocity);
}

// In the direction that the target has from the start, not from where it is by now.
Vector3 EntityProjectile::StepFor(float deltaTime) const {
  // The length is rounded to three decimals, and the step is never longer than the whole line.
  return ClampMagnitude(targetPosition - startPosition_, Round(WalkSpeed() * deltaTime, 3));
}

void EntityProjectile::ConsiderDodge(const TileEntity& target) {
  if (!(Position().GetDistanceSquared(target) < kDodgeDistanceSq && target.CanDodge())) return;
  // Set only when the target is near and able to dodge, so it gets one try per projectile and not
  // one per tick.
  hasCheckedDodge_ = true;
  hasBeenDodged_ = target.TryDodge();
}

// ---- Its end ----

void EntityProjectile::RemoveAfter(float seconds, float deltaTime) {
  timeLingered_ += deltaTime;
  if (timeLingered_ > seconds) RemoveProjectile();
}

void EntityProjectile::RemoveProjectile() {
  // Before the removal, so that whatever runs then finds it without health.
  Status().SetHealth(0);
  Entity().Remove();
}

void EntityProjectile::OnRemoved() {
  EntityNavigation::OnRemoved();
  const config::DamageInfo* payload = template_->payloadDamage.get();
  // A miss or a dodge deals nothing, but the chain below is continued all the same.
  if (!hasBeenDodged_ && !hasMissed_ && HasDamage(payload)) {
    World().AbilitiesCaster().DoDamage(CreateCastData(CenterPosition()), payload, /*shake=*/0,
                                       /*combatTextAllowed=*/true);
  }
  if (chain_) chain_->ContinueFrom(Entity());
  onProjectileRemoved.Raise(hasBeenDodged_, hasMissed_);
}

CastData& EntityProjectile::CreateCastData(Vector3 position) const {
  CastData& castData = CastData::Create(Entity(), TargetEntity(), position);
  castData.modifier = Entity().CastingModifier();
  return castData;
}

}  // namespace vorn

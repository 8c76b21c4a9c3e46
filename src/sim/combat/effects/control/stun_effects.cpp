/*
 * Keeps the bearer busy while the stun lasts and may push it away from whoever caused it.
 * `AppliesTo` decides who can be stunned at all. `SetParent` then turns the drawn distance into a
 * steady velocity, which `Tick` applies until the effect ends. Dodging a projectile has its own
 * distance, animation and multiplier.
 */
#include "sim/combat/effects/control/stun_effects.h"

#include <cmath>

#include "config/game_data.h"
#include "records/config/combat.h"
#include "sim/combat/abilities/entity_abilities.h"
#include "sim/movement/entity_navigation.h"
#include "sim/world/entity/entity_position.h"
#include "sim/world/entity/entity_status.h"

namespace vorn {
namespace {

// A producer closer than this [tiles squared] gives no useful direction.
constexpr float kOnTopDistanceSquared = 0.2f;

bool FightsTroop(const TileEntity& entity) {
  return entity.Navigation() && entity.Navigation()->IsEngagedInTroopOnTroop();
}

bool IsDefenders(const TileEntity* entity) {
  return entity && &entity->Owner() == entity->World().DefensiveOwner();
}

// In a fight between troops, the older rule stuns only the defender. The newer stuns both, but
// pushes only the attacker.
bool UsesNewRule(const TileWorld& world) {
  return world.IsFeatureEnabled(ClientFeatureType::NewStunDuringTroopOnTroop);
}

}  // namespace

bool EntityStunEffect::AppliesTo(const TileEntity& target) {
  // What has no abilities and can't move has nothing that a stun could stop.
  const bool acts = target.Abilities().HasAbilities() || GetSpeed(&target.Template()) > 0;
  return acts && (UsesNewRule(target.World()) || !FightsTroop(target) || IsDefenders(&target));
}

bool EntityStunEffect::KnockbackAllowed() const {
  // Under the newer rule, a troop in such a fight is pushed if its target is the defender's, which
  // makes it the attacker.
  return !UsesNewRule(World()) || !FightsTroop(Entity()) || IsDefenders(Entity().TargetEntity());
}

void EntityStunEffect::SetParent(TileEntity& parent) {
  EntityEffect::SetParent(parent);
  // The producer is checked here for the whole knockback: `KnockFromPoint` and the dodge's
  // calculation use it without asking again.
  if (Position().Weight() > 0 && Producer() && KnockbackAllowed()) StartKnockback();
  Status().AddBusyLocker(*this);
}

void EntityStunEffect::StartKnockback() {
  const float distance = CalculateKnockback();
  // The time left must be positive, as the distance is divided by it: 3 tiles over 1.5 s give 2
  // tiles/s.
  pushed_ = distance != 0 && TimeLeft() > 0;
  if (!pushed_) return;
  knockbackVelocity_ = Normalized(CenterPosition() - KnockFromPoint()) * (distance / TimeLeft());
}

// A projectile that has hit lies on its target, so the push comes from who shot it.
Vector3 EntityStunEffect::KnockFromPoint() const {
  const TileEntity& producer = *Producer();
  // The limit is a squared distance, so it means about 0.45 tiles. A producer without a parent is
  // used even when on top.
  const bool onTop = Position().GetDistanceSquared(producer) < kOnTopDistanceSquared;
  return (onTop && producer.parentEntity ? *producer.parentEntity : producer).CenterPosition();
}

float EntityStunEffect::CalculateKnockback() {
  const float distance = World()
                             .Random("EntityStunEffect::CalculateKnockback")
                             .GetValue(EffectTemplate()->stunEffect->knockback);
  // Buildings keep the drawn distance unscaled, and a distance of zero returns before the flinch
  // is shown.
  if (!Entity().TemplateAsTroop() || distance == 0) return distance;
  Entity().onAnimationEvent.Raise("Flinch");
  return distance * World().Tunables().Separation_KnockbackGlobalMultiplier;
}

void EntityStunEffect::Tick(float deltaTime) {
  if (pushed_ && Position().TranslateWithCollisions(knockbackVelocity_ * deltaTime, {})) {
    knockbackVelocity_ = -knockbackVelocity_;  // it bounces off
  }
  EntityEffect::Tick(deltaTime);
}

void EntityStunEffect::OnRemoved() {
  Status().RemoveBusyLocker(*this);
}

bool EntityStunEffect::BlockTechniqueDeploy() const {
  // Goes by the time left, not the full length: with a threshold of 2, a stun of 5 s stops
  // blocking after 3 s, though the bearer is still stunned.
  return TimeLeft() >= World().Data().Globals().stunTechniqueBlockTimeThreshold;
}

float EntityDodgeProjectileEffect::CalculateKnockback() {
  const config::DodgeProjectileEffect& dodge = *EffectTemplate()->dodgeProjectileEffect;
  const float distance =
      World().Random("EntityDodgeProjectileEffect::CalculateKnockback").GetValue(dodge.knockback);
  // A distance of 0.01 or less either way shows no dodge and doesn't turn the troop.
  if (!Entity().TemplateAsTroop() || std::abs(distance) <= 0.01f) return distance;
  Entity().onAnimationEvent.Raise(dodge.animation);
  Position().FacePosition(Producer()->CenterPosition());
  return distance * World().Tunables().Separation_KnockbackScoutMultiplier;
}

}  // namespace vorn

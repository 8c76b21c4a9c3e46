/*
 * Runs a cast from its limits to its consequences. Cast settles the position and modifier in the
 * CastData, ApplyToTargets picks whom it reaches, and CastOnTarget rolls the chance, deals damage,
 * adds effects and sends the children back through Cast; spawns and the producer's own reaction
 * follow. The nesting counters are shared by the whole tree of casts that one outermost cast sets
 * off. Damage may also enter directly at either DoDamage, of which the first settles an amount and
 * the second turns it into an attack. Chances and damage are drawn from the world's random
 * sources, so the order of the steps is part of the outcome.
 */
#include "sim/combat/abilities/ability_caster.h"

#include <algorithm>
#include <tuple>

#include "foundation/logging/decimals.h"
#include "records/config/combat.h"
#include "sim/combat/abilities/ability_spawns.h"
#include "sim/combat/abilities/attack_data.h"
#include "sim/combat/abilities/entity_abilities.h"
#include "sim/combat/effects/effects_factory.h"
#include "sim/combat/effects/entity_effects.h"
#include "sim/combat/entity_projectile.h"
#include "sim/world/entity/entity_status.h"
#include "sim/world/space/tile_map.h"

namespace vorn {
namespace {

using config::AbilityTemplate;

// Abilities may name each other as children, or set each other off, in a circle.
constexpr int32_t kMaxCastDepth = 64;
constexpr int32_t kMaxNestedCasts = 20'000;

// The larger bound counts, whichever field holds it. 0 stands for no area and selects the
// single-target path.
float AreaRadius(const AbilityTemplate& ability) {
  return ability.areaRange ? std::max(ability.areaRange->min, ability.areaRange->max) : 0;
}

// The producer and all whose attack it is as well, each by its passive effects.
void StealLife(TileEntity* producer, float amount, const AttackData& attack) {
  // Climbs from the producer through its parents, so a projectile's hit also heals the one who
  // fired it. Each takes its own share of the full amount: for 200 damage, a projectile without
  // life steal gets nothing and a parent with 0.1 gets 20.
  for (TileEntity* entity = producer; entity; entity = entity->parentEntity) {
    float share = 0;
    for (const config::EffectTemplate* effect : entity->GetPassiveEffects()) {
      if (effect && effect->dmgProductionModifier)
        share += effect->dmgProductionModifier->lifeSteal;
    }
    if (!(share > 0)) continue;
    const float stolen = amount * share;
    entity->World().Trace(*entity, "Ticking Life stolen:", Decimals{stolen, 2, 2}, "from",
                          attack.attacker);
    if (!attack.blockLifeSteal) entity->Status().SetHealthAsReceivedAttack(stolen, attack);
  }
}

}  // namespace

// One bound other than 0 is enough, also a negative one; null counts as no damage.
bool HasDamage(const config::DamageInfo* damage) {
  return damage && (damage->min != 0 || damage->max != 0);
}

// ---- Casts ----

void AbilityCaster::Cast(const AbilityTemplate& ability, CastData& castData, bool withinProximity) {
  if (!MayNest(ability)) return;
  if (ability.forceTargetPositionToCaster) {
    castData.targetPosition = castData.producer->CenterPosition();
  }
  // A modifier already in the cast wins over the producer's.
  if (!castData.modifier) castData.modifier = castData.producer->CastingModifier();

  // The depth is lowered only after OnCastedAbility, so that casts set off there or by the spawns
  // still count as nested.
  ++depth_;
  ApplyToTargets(ability, castData, withinProximity);
  SpawnEntities(ability, castData);
  castData.producer->Abilities().OnCastedAbility(ability, castData);
  --depth_;
}

// Once a limit is reached nothing more comes of the outermost cast: a circle may branch.
bool AbilityCaster::MayNest(const AbilityTemplate& ability) {
  // Depth 0 is the outermost cast, which clears the counters and passes. Casts at depths 0 to 63
  // may run and one at 64 is refused, as is the 20,001st nested cast of the same tree.
  if (depth_ == 0) {
    nestedCasts_ = 0;
    ranAway_ = false;
  } else if (!ranAway_ && (depth_ == kMaxCastDepth || ++nestedCasts_ > kMaxNestedCasts)) {
    // Stays set until the next outermost cast, so the rest of the tree is refused without logging
    // again.
    ranAway_ = true;
    Logger::ErrorCh(LogChannels::TileWorld, 20, "Casts set each other off without end; stopped at",
                    ability.id);
  }
  return !ranAway_;
}

void AbilityCaster::ApplyToTargets(const AbilityTemplate& ability, CastData& castData,
                                   bool withinProximity) {
  if (AreaRadius(ability) == 0 &&
      castData.producer->Abilities().CanCastToTarget(castData.target, &ability)) {
    return CastOnTarget(ability, castData);
  }
  // A single target that is no longer eligible comes this way, and is hit all the same.
  CastData& shared = castData.Clone();
  // The list is complete before the first hit, so what a hit changes can't add targets. Each
  // target is put in the clone, which leaves castData with its own target for the spawns that
  // follow.
  for (TileEntity* target : FindEligibleTargets(ability, castData)) {
    if (withinProximity && !target->CanAvoidKnockback()) continue;
    shared.target = target;
    CastOnTarget(ability, shared);
  }
}

AbilityCaster::Targets AbilityCaster::FindEligibleTargets(const AbilityTemplate& ability,
                                                          const CastData& castData) const {
  Targets targets;
  const float radius = AreaRadius(ability);
  if (radius == 0) {
    if (castData.target) targets.push_back(castData.target);
    return targets;
  }

  struct Found {
    float distance;
    TileEntity* entity;
  };
  SmallVector<Found, 32> found;
  const TargetFilter filter(*castData.producer, &ability);
  const SearchRange range{
      .max = radius, .usePhysicalRadius = true, .except = filter.RefusedOwner()};
  World().Tiles().ForEachEntityInRange(castData.targetPosition, range,
                                       [&](TileEntity& entity, float distance) {
                                         if (filter.Accepts(entity))
                                           found.push_back({distance, &entity});
                                         return true;
                                       });
  size_t count = found.size();
  // A limit of 0 means no limit. With a limit of 3 and 5 found, the nearest 3 are kept; the id
  // breaks ties in distance, so that the choice doesn't hang on the order of the search.
  if (ability.maxTargets > 0 && ability.maxTargets < count) {
    count = ability.maxTargets;
    std::ranges::sort(found, {},
                      [](const Found& one) { return std::tuple(one.distance, one.entity->Id()); });
  }
  for (size_t i = 0; i < count; ++i) targets.push_back(found[i].entity);
  return targets;
}

// One roll decides on damage, effects and children together. The target must be set, as RollChance
// reads its resistance.
void AbilityCaster::CastOnTarget(const AbilityTemplate& ability, CastData& castData) {
  if (!RollChance(ability, castData)) return;
  if (HasDamage(ability.damage.get())) {
    DoDamage(castData, ability.damage.get(), ability.shakeMultiplier, true);
  }
  for (const config::EffectTemplate* effect : ability.effects()) {
    if (effect) AddEffect(*effect, castData);
  }
  // Children go through the whole of Cast with the same data, each with its own search and roll. A
  // position that one of them forces to the caster also holds for the siblings after it.
  for (const AbilityTemplate* child : ability.childAbilities()) {
    if (child) Cast(*child, castData);
  }
}

bool AbilityCaster::RollChance(const AbilityTemplate& ability, const CastData& castData) {
  const float resistance = castData.target->Effects().GetResistance(ability.resistibleType);
  // Resistance is subtracted, not multiplied: a chance of 0.8 against a resistance of 0.3 leaves
  // 0.5.
  const bool success = World().Random("AbilityCast::Cast").Chance(ability.chance - resistance);
  World().Trace(*castData.producer, "Cast ability", ability.id, "(", ability.resistibleType, ") to",
                *castData.target, ", chance =", Decimals{ability.chance * 100, 2, 2},
                "%, resistance =", Decimals{resistance * 100, 2, 2},
                "% success=", success ? "true" : "false");
  return success;
}

void AbilityCaster::AddEffect(const config::EffectTemplate& effect, CastData& castData) {
  const float resistance = castData.target->Effects().GetEffectResistance(effect.stackKey);
  // Here a successful roll means that the effect is kept off: a resistance of 0.25 lets it through
  // three times in four.
  if (World().Random("AbilityCast::AddEffects").Chance(resistance)) {
    World().Trace(*castData.target, "Resisted effect stackKey:", effect.stackKey,
                  "due to effect resistance:", Decimals{resistance});
  } else {
    World().EffectsCaster().Add(castData, &effect);
  }
}

// ---- Damage ----

void AbilityCaster::DoDamage(const CastData& castData, const config::DamageInfo* damage,
                             float shake, bool combatTextAllowed, const CastData* origin) {
  const EntityProjectile* projectile = EntityProjectile::Of(*castData.producer);
  AttackChain* chain = projectile ? projectile->Chain() : nullptr;
  config::DamageInfo chained;  // of no type
  float factor = 1;
  // The first projectile of a chain deals the damage passed in; later ones deal what the chain
  // hands them instead. The hit is taken before the check for a target, so it is used up even when
  // there is none.
  if (chain && !chain->IsProjectileFirstInChain()) {
    const AttackChain::Hit hit = chain->TakeHit();
    chained.min = chained.max = hit.damage;
    factor = hit.factor;
    damage = &chained;
  }
  if (!HasDamage(damage) || !castData.target) return;

  const float min = damage->min, max = damage->max;
  // Draws only for a real range; otherwise min is the amount and the random source isn't touched.
  float amount = max > min ? World().Random("AbilityDamage::DoDamage").Range(min, max) : min;
  const float maxHealth = castData.target->Status().MaxHealth();
  // The amount is then a share of the target's maximum health: 0.1 of 2000 gives 200. The chain's
  // factor comes on top.
  if (damage->percentage && maxHealth != 0) amount *= maxHealth;
  DoDamage(castData,
           {.amount = amount * factor,
            .type = damage->type,
            .shake = shake,
            .combatTextAllowed = combatTextAllowed,
            .percentage = damage->percentage,
            .blockLifeSteal = damage->blockLifeSteal},
           origin);
}

void AbilityCaster::DoDamage(const CastData& castData, const Hit& hit, const CastData* origin) {
  if (!castData.target) return;
  const float amount =
      castData.modifier ? hit.amount * castData.modifier->damageMultiplier : hit.amount;
  World().Trace(*castData.producer, "Does", Decimals{amount}, "damage to", *castData.target,
                castData.target->Status().Dead() ? "(already dead)" : "");

  AttackData attack(castData.producer, castData.target, amount, hit.type, hit.shake);
  attack.reflected = castData.reflected;
  attack.fromCombiner = castData.isCombiner;
  attack.combatTextAllowed = hit.combatTextAllowed;
  attack.percentage = hit.percentage;
  attack.blockLifeSteal = hit.blockLifeSteal;
  attack.GeneratePosition();
  attack.ProduceAttack();
  // Steals by the amount after the modifier, so 200 with a multiplier of 1.5 counts as 300.
  // Without an origin no life is stolen here.
  if (origin && amount > 0) StealLife(origin->producer, amount, attack);
}

}  // namespace vorn

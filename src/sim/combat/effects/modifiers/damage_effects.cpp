/*
 * Each of these effects joins an attack in ProduceAttack or ReceiveAttack and returns whether it
 * acted. The modifier serves one side: it checks the attack, rewrites the damage in place, then
 * reacts to it with life steal, abilities and effects. The share of the producer adds health once,
 * on attachment, and scales each later attack that it accepts. Reflection leaves the attack as it
 * is and deals new damage to whoever stands behind it.
 */
#include "sim/combat/effects/modifiers/damage_effects.h"

#include <algorithm>

#include "foundation/collections/lists.h"
#include "foundation/math/rounding.h"
#include "records/config/entity.h"
#include "sim/combat/abilities/ability_caster.h"
#include "sim/combat/abilities/attack_data.h"
#include "sim/combat/abilities/cast_data.h"
#include "sim/combat/effects/effects_factory.h"
#include "sim/world/entity/entity_position.h"
#include "sim/world/entity/entity_status.h"

namespace vorn {
namespace {

bool IsOfOptionalType(const AttackData& attack, const std::vector<std::string>& damageTypes) {
  return damageTypes.empty() || Contains(damageTypes, attack.type);
}

// Behind a projectile stands who shot it. Null for an attack by nobody.
TileEntity* SourceOf(const AttackData& attack) {
  TileEntity* attacker = attack.attacker;
  const bool wasShot = attacker && attacker->TemplateAsProjectile() && attacker->parentEntity;
  return wasShot ? attacker->parentEntity : attacker;
}

}  // namespace

// ---- Damage modifier ----

EntityDmgModifierEffect::EntityDmgModifierEffect(const config::EffectTemplate& effectTemplate,
                                                 AttackSide side)
    : EntityEffect(effectTemplate),
      record_(side == AttackSide::Production ? *effectTemplate.dmgProductionModifier
                                             : *effectTemplate.dmgReceivingModifier),
      side_(side) {}

bool EntityDmgModifierEffect::ProduceAttack(AttackData& attack) {
  return side_ == AttackSide::Production && DoModification(attack);
}

bool EntityDmgModifierEffect::ReceiveAttack(AttackData& attack) {
  return side_ == AttackSide::Receiving && DoModification(attack);
}

void EntityDmgModifierEffect::ApplyToEntityStatSetting(EffectStats& stats) const {
  // The stats take a factor here, so an additive modifier stays out of them.
  if (side_ == AttackSide::Production && !record_.additive) stats.dmgMulti *= record_.value;
}

bool EntityDmgModifierEffect::DoModification(AttackData& attack) {
  if (locked_ || !Concerns(attack)) return false;
  attack.damage = ModifiedDamage(attack);
  // The damage is settled before the reaction, which reads the same attack. The lock spans the
  // call to React alone, so an attack that lands after it has returned is modified as usual.
  locked_ = true;
  React(attack);
  locked_ = false;
  return true;
}

bool EntityDmgModifierEffect::Concerns(const AttackData& attack) const {
  using enum config::DamageModifierDirection;
  // Damage below 0 is a heal. DamageOnly passes over -5, HealOnly passes over 5 and also 0;
  // another direction takes them all.
  if (record_.direction == (attack.damage < 0 ? DamageOnly : HealOnly)) return false;
  // An attack without a target is refused here, and CastAlong relies on that when it dereferences
  // the target.
  return IsOfOptionalType(attack, record_.damageTypes) && attack.target &&
         attack.target->HasAnyOptionalTag(record_.targetTypes);
}

float EntityDmgModifierEffect::ModifiedDamage(const AttackData& attack) const {
  if (!record_.additive) return attack.damage * record_.value;
  // What began as an attack never becomes a heal, nor the other way round.
  const float sum = attack.damage + record_.value;
  // The raw damage tells which kind it was. From 10, a value of -15 gives 0 instead of -5; from a
  // heal of -10, a value of 15 gives 0 instead of 5. Raw damage of 0 is held at 0 or below, so a
  // bonus can't turn it into a hit.
  return attack.rawDamage > 0 ? std::max(0.0f, sum) : std::min(0.0f, sum);
}

void EntityDmgModifierEffect::React(AttackData& attack) {
  if (record_.lifeSteal > 0 && attack.target != &Entity()) {
    attack.AddLifeSteal(*this, record_.lifeSteal, Status());
  }
  // An inherited attack casts no abilities, but life steal and the effects below still apply to
  // it.
  if (!record_.triggerAbilities().empty() && !attack.inherited) {
    CastAll(record_.triggerAbilities(), CastAlong(attack));
  }
  if (!record_.applyEffects().empty()) {
    CastData& cast = CastAlong(attack);
    for (const config::EffectTemplate* effect : record_.applyEffects()) {
      World().EffectsCaster().Add(cast, effect);
    }
  }
}

// By the attacker, if there is one, on the attack's target.
CastData& EntityDmgModifierEffect::CastAlong(const AttackData& attack) const {
  TileEntity& target = *attack.target;
  // Without an attacker the target stands in as the caster, while the producer set below stays
  // null.
  CastData& cast = CastData::Create(attack.attacker ? *attack.attacker : target, &target,
                                    target.CenterPosition());
  cast.producer = attack.attacker;
  cast.modifier = Modifier();
  return cast;
}

// ---- Share of the producer ----

void EntityTakePercentageFromProducerEffect::SetParent(TileEntity& parent) {
  EntityEffect::SetParent(parent);
  // Taken from the producer's maximum as it is now: 200 with a share of 0.25 adds 50. Later
  // changes to the producer's health don't follow.
  if (Producer()) Status().AddMaxhealth(Producer()->Status().MaxHealth() * Record().hp);
}

bool EntityTakePercentageFromProducerEffect::ProduceAttack(AttackData& attack) {
  if (!Producer() || attack.attacker == attack.target || attack.percentage) return false;
  // A producer's multiplier of 2, damage of 10 and a share of 0.5 give 10. The multiplier is read
  // at each attack.
  attack.damage = Producer()->Template().damageMultiplier * attack.damage * Record().damage;
  return true;
}

// ---- Reflection ----

bool EntityReflectDmgEffect::ReceiveAttack(AttackData& attack) {
  const float share = Record().percentage;
  // What was itself reflected is not sent back, or two bearers could throw the same damage at each
  // other without end.
  if (attack.reflected || share == 0 || !IsOfOptionalType(attack, Record().damageTypes)) {
    return false;
  }
  TileEntity* source = SourceOf(attack);
  if (!source || !CanReflectTo(*source)) return false;

  // The bearer's multiplier applies to all that it deals; this share is to arrive without it.
  float amount = attack.damage * share;
  const float ownMultiplier = Entity().Template().damageMultiplier;
  // Damage of 40 with a share of 0.25 makes 10; a multiplier of 2 halves it to 5, which the same
  // multiplier then brings back to 10. At 0 there is nothing to undo, and the division is left
  // out.
  if (ownMultiplier != 0) amount /= ownMultiplier;

  CastData& cast = CastData::Create(Entity(), source, source->CenterPosition());
  cast.reflected = true;
  World().AbilitiesCaster().DoDamage(
      cast, {.amount = amount, .type = attack.type, .percentage = share > 0});
  World().Trace(*this, "Reflect", Round(amount, 2), "dmg back to", *source);
  return true;
}

bool EntityReflectDmgEffect::CanReflectTo(const TileEntity& source) const {
  if (!source.Targetable() || &source.Owner() == &Owner()) return false;
  // A maxDistance of 0 or less means no limit.
  return Record().maxDistance <= 0 || Position().IsInRange(source, Record().maxDistance);
}

}  // namespace vorn

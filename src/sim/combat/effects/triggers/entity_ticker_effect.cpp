/*
 * Whenever its timer runs out, the effect casts the record's abilities and then deals the record's
 * damage to its bearer, where it has them. The damage is worked out when first needed and kept, so
 * later changes to the producer's side no longer alter it.
 */
#include "sim/combat/effects/triggers/entity_ticker_effect.h"

#include "sim/battle/setups/world_setup.h"
#include "sim/combat/abilities/ability_caster.h"
#include "sim/combat/abilities/cast_data.h"
#include "sim/combat/effects/entity_effects.h"

namespace vorn {

void EntityTickerEffect::SetParent(TileEntity& parent) {
  EntityEffect::SetParent(parent);
  // Settled once, on attachment; in a peaceful world the timer stands still, though the base class
  // still ticks.
  active_ = !World().Setup().IsPeaceful();
}

void EntityTickerEffect::Tick(float deltaTime) {
  if (active_ && timer_.Advance(deltaTime, Record().intervalSeconds)) TriggerEffectTick();
  EntityEffect::Tick(deltaTime);
}

void EntityTickerEffect::TriggerEffectTick() {
  if (!Record().abilities().empty()) {
    CastAll(Record().abilities(),
            ChooseCast(Record().useOriginalCaster, Record().useOriginalModifier));
  }
  if (!Record().damage) return;
  if (!tickDamage_) tickDamage_ = CalculateTickDamage();
  if (HasDamage(&*tickDamage_)) DealTickDamage();
}

// The bearer deals the damage to itself, so the producer's strength has to be worked in here.
config::DamageInfo EntityTickerEffect::CalculateTickDamage() const {
  config::DamageInfo damage = *Record().damage;
  // Percentage damage, and any damage at a multiplier of 1, stays as recorded and also skips the
  // changes by the producer's parent below.
  if (damage.percentage || multiplier_ == 1) return damage;
  // The multiplier comes before those changes, so an additive one isn't scaled: 10 at 1.5 with 5
  // added makes 20, not 22.5.
  damage.min *= multiplier_;
  damage.max *= multiplier_;
  damage.blockLifeSteal = false;  // recorded battles have it so

  if (Record().useOriginalCaster && Producer() && Producer()->parentEntity) {
    const DamageChanges changes = Producer()->parentEntity->Effects().CalculatePowerCoreDamage(
        Entity(), damage.type, Cast()->reflected);
    damage.min = changes.ApplyTo(damage.min);
    damage.max = changes.ApplyTo(damage.max);
  }
  return damage;
}

void EntityTickerEffect::DealTickDamage() const {
  CastData& selfCast = CastData::CreateSelfCast(Entity());
  selfCast.modifier = Modifier();
  if (Cast()) selfCast.isCombiner = Cast()->isCombiner;
  World().AbilitiesCaster().DoDamage(selfCast, &*tickDamage_, 0, Record().showCombatText, Cast());
}

}  // namespace vorn

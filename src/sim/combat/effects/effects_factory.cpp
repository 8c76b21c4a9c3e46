/*
 * Turns one template and one cast into attached effects, or into none. Add first lets a full stack
 * absorb the cast, then rolls for the target's resistance, and only then has a GroupMaker build
 * effects for the template's components under a new group number. Attach sets multiplier and
 * origin before the effect joins the target and scales its duration afterwards, an order that the
 * effect's SetParent depends on. The SelfCast forms make a cast and pass it to Add.
 */
#include "sim/combat/effects/effects_factory.h"

#include <cmath>

#include "foundation/math/rounding.h"
#include "records/config/combat.h"
#include "records/config/entity.h"
#include "sim/combat/abilities/cast_data.h"
#include "sim/combat/abilities/entity_abilities.h"
#include "sim/combat/effects/control/entity_time_reverser_effect.h"
#include "sim/combat/effects/control/sleep_effects.h"
#include "sim/combat/effects/control/stun_effects.h"
#include "sim/combat/effects/control/switch_owner_effect.h"
#include "sim/combat/effects/effect_stacking.h"
#include "sim/combat/effects/entity_effects.h"
#include "sim/combat/effects/mana/entity_ability_points_effect.h"
#include "sim/combat/effects/mana/mana_aware_effects.h"
#include "sim/combat/effects/modifiers/damage_effects.h"
#include "sim/combat/effects/modifiers/entity_resist_effect.h"
#include "sim/combat/effects/modifiers/stat_effects.h"
#include "sim/combat/effects/modifiers/targeting_effects.h"
#include "sim/combat/effects/triggers/entity_area_effect.h"
#include "sim/combat/effects/triggers/entity_ticker_effect.h"
#include "sim/combat/effects/triggers/entity_timed_ability_effect.h"
#include "sim/combat/effects/triggers/health_trigger_effects.h"

namespace vorn {
namespace {

// Bounds the walk up the parents, so that it ends even if they form a ring.
constexpr int kMaxProducerChain = 50;

// That of the producer, its parent, and so on.
float DamageMultiplierOf(const TileEntity* producer) {
  // A producer with 1.5 whose parent has 2 gives 3. Without a producer the result is 1, which
  // changes nothing.
  float multiplier = 1;
  for (int i = 0; producer && i < kMaxProducerChain; ++i, producer = producer->parentEntity) {
    multiplier *= producer->Template().damageMultiplier;
  }
  return multiplier;
}

void ScaleDuration(EntityEffect& effect, const TileEntity* by) {
  // A time of 0 stays 0, so an effect that doesn't run out is not given an end by the multiplier.
  if (by) effect.SetTimeLeft(effect.TimeLeft() * by->Template().durationMultiplier);
}

// Makes the effects of one template for one cast.
class GroupMaker {
 public:
  // The cast must have a target. It is bound here once, so aiming the shared cast elsewhere while
  // effects are being attached doesn't divert the rest of the group.
  GroupMaker(const config::EffectTemplate& effectTemplate, CastData& cast, int32_t stackGroup)
      : template_(effectTemplate), cast_(cast), target_(*cast.target), stackGroup_(stackGroup) {}

  // In this order they draw their times and, at equal priority, act on attacks.
  EntityEffectList AddEffects() {
    const config::EffectTemplate& has = template_;
    // Asked once, before the first effect is attached, so the components that need abilities are
    // judged by the same answer.
    const bool fights = target_.Abilities().HasAbilities();
    if (has.tickingEffect) Add<EntityTickerEffect>();
    // A template with both components gives only the dodge, which is a stun itself; with two
    // effects the target would be pushed twice.
    if (has.dodgeProjectileEffect && EntityStunEffect::AppliesTo(target_)) {
      Add<EntityDodgeProjectileEffect>();
    } else if (has.stunEffect && EntityStunEffect::AppliesTo(target_)) {
      Add<EntityStunEffect>();
    }
    if (has.speedEffect && fights) Add<EntitySpeedEffect>();
    if (has.resistEffect) Add<EntityResistEffect>();
    if (has.dmgProductionModifier) Add<EntityDmgModifierEffect>(AttackSide::Production);
    if (has.dmgReceivingModifier) Add<EntityDmgModifierEffect>(AttackSide::Receiving);
    if (has.areaEffect) Add<EntityAreaEffect>();
    if (has.switchOwnerEffect && fights) Add<SwitchOwnerEffect>();
    if (has.preferenceEffect && fights) Add<EntityPreferenceEffect>();
    if (has.abilityOnDestroyEffect) Add<EntityAbilityOnDestroyEffect>();
    if (has.elementalEffect) Add<EntityElementalEffect>();
    if (has.timedAbilityEffect) Add<EntityTimedAbilityEffect>();
    if (has.abilityOnHealthEffect) Add<EntityAbilityOnHealthEffect>();
    if (has.modifyTagEffect) Add<EntityModifyTagEffect>();
    if (has.reflectDmgEffect) Add<EntityReflectDmgEffect>();
    if (has.sleepingGuardEffect) Add<EntitySleepingGuardEffect>();
    if (has.disruptEffect) Add<EntityDisruptionEffect>();
    if (has.bonusHealth) Add<EntityBonusHealthEffect>();
    if (has.absorbSpellCast) Add<EntityAbsorbSpellCastEffect>();
    if (has.timeReverser) Add<EntityTimeReverserEffect>();
    if (has.sleep) Add<EntitySleepEffect>();
    if (has.rangeModifierEffect) Add<EntityRangeModifierEffect>();
    if (has.abilityPoints) Add<EntityAbilityPointsEffect>();
    if (has.takePercentageFromProducer) Add<EntityTakePercentageFromProducerEffect>();
    if (has.xpBoost) Add<EntityXpBoostEffect>();
    return added_;
  }

 private:
  template <class Kind, class... Args>
  void Add(Args... args) {
    Attach(target_.World().New<Kind>(template_, args...));
  }

  void Attach(EntityEffect& effect) {
    const float multiplier = DamageMultiplierOf(cast_.producer);
    // Differences up to about 0.01 are ignored: 1.005 leaves the effect alone, 1.02 is applied.
    if (std::abs(multiplier - 1) > 0.01f) effect.ApplyMultiplier(multiplier);
    // Must come before AddEffect, whose call of SetParent reads the cast's modifier for the
    // running time and, in some kinds, the producer.
    effect.SetOrigin(cast_, stackGroup_);
    // A target that has been removed from the world takes no effects, and those refused are left
    // out of the result.
    if (!target_.Effects().AddEffect(effect)) return;
    added_.push_back(&effect);

    if (!cast_.producer) return;
    // Only now, because SetParent has just drawn the time and would overwrite an earlier value.
    // Unlike damage, duration takes only the producer and its direct parent: 5 s with 1.2 and 2
    // become 12 s.
    ScaleDuration(effect, cast_.producer);
    ScaleDuration(effect, cast_.producer->parentEntity);
  }

  const config::EffectTemplate& template_;
  CastData& cast_;
  TileEntity& target_;
  const int32_t stackGroup_;
  EntityEffectList added_;
};

}  // namespace

EntityEffectList EffectsFactory::Add(CastData& cast, const config::EffectTemplate* effectTemplate) {
  if (!effectTemplate || !cast.target) return {};
  // Comes before the resistance roll, so a full stack is refreshed even on a target that might
  // have resisted.
  if (TryRefreshStack(cast.target->Effects(), *effectTemplate, cast)) return {};
  if (Resists(*cast.target, *effectTemplate)) return {};
  // The number is used up only when the cast gets this far. Two templates of one cast get
  // different numbers and so count as separate groups.
  return GroupMaker(*effectTemplate, cast, nextStackGroup_++).AddEffects();
}

EntityEffectList EffectsFactory::SelfCast(TileEntity& entity,
                                          const config::EffectTemplate* effectTemplate) {
  return SelfCast(entity, entity, effectTemplate);
}

EntityEffectList EffectsFactory::SelfCast(TileEntity& producer, TileEntity& target,
                                          const config::EffectTemplate* effectTemplate) {
  return Add(CastData::Create(producer, &target, target.CenterPosition()), effectTemplate);
}

bool EffectsFactory::Resists(const TileEntity& target,
                             const config::EffectTemplate& effectTemplate) const {
  const float resistance = target.Effects().GetResistance(effectTemplate.resistibleType);
  // One roll decides for the whole template, so its components are not resisted one by one.
  if (!World().Random("EffectsFactory::Add").Chance(resistance)) return false;
  World().Trace(target, "Apply effect", effectTemplate.id, "was resisted due to resistance",
                effectTemplate.resistibleType, "=", Round(resistance, 2));
  return true;
}

}  // namespace vorn

/*
 * Holds what effects have in common: their origin in a template and a cast, their running time and
 * the casting they do. The factory calls SetOrigin first; attaching then calls SetParent, which
 * draws the time, and Tick counts it down until it asks the bearer's EntityEffects for removal.
 * Without a template or cast the getters give empty, zero or null.
 */
#include "sim/combat/effects/entity_effect.h"

#include "records/config/combat.h"
#include "sim/combat/abilities/ability_caster.h"
#include "sim/combat/abilities/cast_data.h"
#include "sim/combat/abilities/entity_abilities.h"
#include "sim/combat/effects/entity_effects.h"

namespace vorn {

std::string_view EntityEffect::TemplateId() const {
  return template_ ? template_->id : std::string_view();
}

std::string_view EntityEffect::StackKey() const {
  return template_ ? template_->stackKey : std::string_view();
}

int32_t EntityEffect::Priority() const {
  return template_ ? template_->priority : 0;
}

TileEntity* EntityEffect::Producer() const {
  return cast_ ? cast_->producer : nullptr;
}

const config::CastModifier* EntityEffect::Modifier() const {
  return cast_ ? cast_->modifier : nullptr;
}

void EntityEffect::SetOrigin(CastData& cast, int32_t stackGroup) {
  cast_ = &cast;
  stackGroup_ = stackGroup;
}

void EntityEffect::SetParent(TileEntity& parent) {
  EntityComponent::SetParent(parent);
  if (!template_) return;
  timeLeft_ = World().Random("EntityEffect::SetParent").GetValue(template_->effectTime);
  // A draw of 4 s with a multiplier of 1.5 runs for 6 s. An effect without a template has returned
  // above and keeps 0, so it doesn't run out.
  if (Modifier()) timeLeft_ *= Modifier()->effectTimeMultiplier;
}

void EntityEffect::Tick(float deltaTime) {
  // Once the time has passed 0 this is skipped, so running out asks for removal only once.
  if (timeLeft_ > 0) {
    timeLeft_ -= deltaTime;
    if (timeLeft_ <= 0) Remove();
  }
}

void EntityEffect::SetTimeLeft(float seconds) {
  timeLeft_ = seconds;
  // The bearer's effects stop ticking when none needs it, so a time set later would otherwise not
  // count down.
  Effects().WakeFor(*this);
}

void EntityEffect::Remove() {
  Effects().RemoveEffect(*this);
}

void EntityEffect::CastAll(AbilityList abilities, CastData& cast) const {
  if (!cast.producer) return;
  for (const config::AbilityTemplate* ability : abilities) {
    if (ability) World().AbilitiesCaster().Cast(*ability, cast);
  }
}

void EntityEffect::CastAllAsBearer(AbilityList abilities) const {
  if (abilities.empty()) return;
  CastData& cast = CastData::CreateSelfCast(Entity());
  for (const config::AbilityTemplate* ability : abilities) {
    if (ability) Abilities().CastCustomAbilityImmediately(*ability, cast);
  }
}

CastData& EntityEffect::ChooseCast(bool useOriginalCaster, bool useOriginalModifier) const {
  // An effect without a cast falls through to the bearer's own, even if the original caster is
  // wanted.
  if (useOriginalCaster && cast_) return *cast_;
  CastData& selfCast = CastData::CreateSelfCast(Entity());
  if (useOriginalModifier && Modifier()) {
    auto& multipliers = World().New<config::CastModifier>();  // not what it says about spawning
    multipliers.damageMultiplier = Modifier()->damageMultiplier;
    multipliers.effectTimeMultiplier = Modifier()->effectTimeMultiplier;
    selfCast.modifier = &multipliers;
  }
  return selfCast;
}

}  // namespace vorn

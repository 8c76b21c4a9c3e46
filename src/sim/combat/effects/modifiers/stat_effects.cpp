/*
 * Each effect here applies its change in SetParent and reverses it in OnRemoved, sums by
 * subtraction and factors by division, so that several can overlap and leave in any order. That
 * works as long as both ends arrive at the same amount. Health and speed can also write their
 * changes into a set of stats, which leaves the bearer alone.
 */
#include "sim/combat/effects/modifiers/stat_effects.h"

#include "records/config/entity.h"
#include "sim/combat/abilities/entity_abilities.h"
#include "sim/combat/entity_technique.h"
#include "sim/movement/entity_navigation.h"
#include "sim/world/entity/entity_status.h"

namespace vorn {
namespace {

// A record leaves the factors that it doesn't care about at 0.
float Factor(float ofRecord) {
  // A 0 taken as it is would wipe out the shared multiplier, and the removal would then divide by
  // 0.
  return ofRecord == 0 ? 1 : ofRecord;
}

}  // namespace

// ---- Health ----

void EntityBonusHealthEffect::SetParent(TileEntity& parent) {
  EntityEffect::SetParent(parent);
  Status().AddMaxhealth(AmountFor(parent.Template()));
}

void EntityBonusHealthEffect::OnRemoved() {
  // The amount is worked out again rather than remembered, so the multiplier must not change
  // between attachment and removal.
  Status().AddMaxhealth(-AmountFor(Entity().Template()));
}

void EntityBonusHealthEffect::ApplyToEntityStatSetting(EffectStats& stats) const {
  stats.healthAdd += AmountFor(stats.entityTemplate ? *stats.entityTemplate : Entity().Template());
}

float EntityBonusHealthEffect::AmountFor(const config::EntityTemplate& entityTemplate) const {
  // A share of the template's health, not of the current maximum, so that several don't compound:
  // 0.2 of 500 is 100 for each. The multiplier counts only for an additive record with scaleValue,
  // where 50 at 1.5 gives 75.
  if (!Record().additive) return Record().value * static_cast<float>(entityTemplate.hp);
  return Record().scaleValue ? Record().value * multiplier_ : Record().value;
}

// ---- Speed ----

void EntitySpeedEffect::SetParent(TileEntity& parent) {
  EntityEffect::SetParent(parent);
  if (EntityTechnique* technique = parent.Technique()) technique->ApplySpeedEffect(&Record());
  if (Navigation()) Navigation()->ApplySpeedEffect(&Record());
  Abilities().castSpeedMultiplier *= Factor(Record().castSpeedMulti);
}

void EntitySpeedEffect::OnRemoved() {
  if (EntityTechnique* technique = Entity().Technique()) technique->RemoveSpeedEffect(&Record());
  if (Navigation()) Navigation()->RemoveSpeedEffect(&Record());
  Abilities().castSpeedMultiplier /= Factor(Record().castSpeedMulti);
}

void EntitySpeedEffect::ApplyToEntityStatSetting(EffectStats& stats) const {
  stats.castSpeedMulti *= Factor(Record().castSpeedMulti);
  stats.walkSpeedMulti *= Factor(Record().walkSpeedMulti);
}

// ---- Range ----

void EntityRangeModifierEffect::SetParent(TileEntity& parent) {
  EntityEffect::SetParent(parent);
  Abilities().rangeMultiplier *= Factor(Record().multiplyValue);
}

void EntityRangeModifierEffect::OnRemoved() {
  Abilities().rangeMultiplier /= Factor(Record().multiplyValue);
}

}  // namespace vorn

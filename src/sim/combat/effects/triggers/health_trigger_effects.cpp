/*
 * Turns attacks and death into casts. An attack only sets a flag and wakes the effect; the next
 * tick compares the health with the range, casts, and uses up one round of ammo. If the bearer is
 * removed before that tick, OnRemoved takes the same look. The second effect waits for its
 * removal, casts if the bearer is dead, and may add to the mana that its bearer produces.
 */
#include "sim/combat/effects/triggers/health_trigger_effects.h"

#include <limits>

#include "foundation/math/rounding.h"
#include "records/config/entity.h"
#include "sim/combat/abilities/cast_data.h"
#include "sim/combat/abilities/entity_abilities.h"
#include "sim/combat/effects/entity_effects.h"
#include "sim/world/entity/entity_status.h"

namespace vorn {
namespace {

constexpr int32_t kMaxInt = std::numeric_limits<int32_t>::max();

}  // namespace

// ---- On health ----

void EntityAbilityOnHealthEffect::Tick(float deltaTime) {
  EntityEffect::Tick(deltaTime);
  if (!attacked_) return;
  TryCast();
  if (AmmoLeft() == 0) Remove();
}

void EntityAbilityOnHealthEffect::OnRemoved() {
  if (attacked_ && Entity().IsRemoved()) TryCast();
}

bool EntityAbilityOnHealthEffect::ReceiveAttack(AttackData&) {
  attacked_ = true;
  Effects().WakeFor(*this);
  return true;
}

uint32_t EntityAbilityOnHealthEffect::AmmoLeft() const {
  // An ammo of 0 means no practical limit. With 3 in the config and 2 used, 1 is left.
  return (Record().ammo == 0 ? uint32_t{kMaxInt} : Record().ammo) - ammoUsed_;
}

void EntityAbilityOnHealthEffect::TryCast() {
  // Lowered before casting, so that an attack caused by the casts themselves is looked at later.
  attacked_ = false;
  if (AmmoLeft() == 0) return;
  const float health = Record().percentage ? Status().HealthRatio() : Status().Health();
  const auto& range = Record().healthRange;
  // Both bounds count as inside: 0.2 to 0.5 accepts 0.5. Outside the range no ammo is used, and
  // without a range any health will do.
  if (range && (health < range->min || health > range->max)) return;

  World().Trace(*this, "AbilityOnHealthEffect triggered:", TemplateId(), "ammoLeft=", AmmoLeft(),
                "health=", Round(health, 2), "effectParent=", Producer());
  CastAll(Record().abilities(), CastData::CreateSelfCast(Entity()));
  if (TileEntity* producer = Producer()) {
    TryCastBetween(Entity(), *producer, Record().abilityToParent(),
                   "AbilityOnHealthEffect abilityToParent:");
    TryCastBetween(*producer, Entity(), Record().abilityFromParent(),
                   "AbilityOnHealthEffect abilityFromParent:");
  }
  // One for the whole round, however many abilities were cast.
  ++ammoUsed_;
}

// An area lies around the caster, not around the target.
void EntityAbilityOnHealthEffect::TryCastBetween(TileEntity& caster, TileEntity& target,
                                                 const config::AbilityTemplate* ability,
                                                 std::string_view label) const {
  if (!ability) return;
  World().Trace(*this, label, ability->id);
  caster.Abilities().TryCastAbility(*ability,
                                    CastData::Create(caster, &target, caster.CenterPosition()));
}

// ---- On destroy ----

void EntityAbilityOnDestroyEffect::OnRemoved() {
  if (!Status().Dead()) return;
  CastAll(Record().abilities(),
          ChooseCast(Record().useOriginalCaster, Record().useOriginalModifier));
}

int32_t EntityAbilityOnDestroyEffect::GetManaProduced(int32_t current) const {
  const config::BuildingTemplate* building = Entity().TemplateAsBuilding();
  const bool givesExtra = Record().giveExtraMana && building && building->mana > 0;
  // At the maximum the extra point is left off, since adding it would overflow.
  return givesExtra && current < kMaxInt ? current + 1 : current;
}

}  // namespace vorn

// Effects that cast abilities when their bearer is hurt, or destroyed.
#pragma once

#include "records/config/combat.h"
#include "sim/combat/effects/entity_effect.h"

namespace vorn {

// Casts when attacks have left the health within a range. It looks in its next tick, so several
// attacks in one tick count as one; the attack that kills counts too.
class EntityAbilityOnHealthEffect
    : public EffectOf<&config::EffectTemplate::abilityOnHealthEffect> {
 public:
  using EffectOf::EffectOf;
  void Tick(float deltaTime) override;
  bool NeedsTick() const override { return attacked_ || EntityEffect::NeedsTick(); }
  void OnRemoved() override;
  bool ReceiveAttack(AttackData& attack) override;

 private:
  uint32_t AmmoLeft() const;
  void TryCast();
  void TryCastBetween(TileEntity& caster, TileEntity& target,
                      const config::AbilityTemplate* ability, std::string_view label) const;

  bool attacked_ = false;  // since it last looked
  uint32_t ammoUsed_ = 0;
};

// Casts when the bearer dies, but not when the effect ends in another way.
class EntityAbilityOnDestroyEffect
    : public EffectOf<&config::EffectTemplate::abilityOnDestroyEffect> {
 public:
  using EffectOf::EffectOf;
  void OnRemoved() override;
  int32_t GetManaProduced(int32_t current) const override;
};

}  // namespace vorn

// Effects whose bearer gathers mana of its own.
#pragma once

#include "records/config/combat.h"
#include "sim/battle/mana_aware_world_component.h"
#include "sim/combat/effects/entity_effect.h"

namespace vorn {

// Soaks up the mana that enemies near by give off, without taking any from the attacker. The more
// it has, the harder its bearer hits and the faster it walks; it pays out when full and at its end.
class EntityElementalEffect : public EffectOf<&config::EffectTemplate::elementalEffect>,
                              public ManaAwareEntity {
 public:
  using EffectOf::EffectOf;
  void SetParent(TileEntity& parent) override;
  void OnRemoved() override;
  bool ProduceAttack(AttackData& attack) override;

  int32_t Mana() const override { return mana_; }
  int32_t MaxMana() const override;
  bool CanAbsorbMana(const TileEntity& giver, int32_t mana) const override;
  void AbsorbMana(TileEntity& giver, int32_t totalManaAmount,
                  std::span<ManaAwareEntity* const> shares) override;

 private:
  void SetSpeedBonus(float bonus);
  void AddFullManaEffects();

  int32_t mana_ = 0;
  float dmgMultiplier_ = 1;
  float speedMultiplierAdded_ = 0;
};

// Gains a stack with each boost that the attacker casts. The first gives its bearer another primary
// ability for one attack. It takes no mana; it may show its stacks as such.
class EntityAbsorbSpellCastEffect : public EffectOf<&config::EffectTemplate::absorbSpellCast>,
                                    public ManaAwareEntity {
 public:
  using EffectOf::EffectOf;
  void SetParent(TileEntity& parent) override;
  void OnRemoved() override;
  bool ProduceAttack(AttackData& attack) override;

  int32_t Mana() const override;
  int32_t MaxMana() const override;
  bool CanAbsorbMana(const TileEntity&, int32_t) const override { return false; }
  void AbsorbMana(TileEntity&, int32_t, std::span<ManaAwareEntity* const>) override {}

 private:
  void HandleSpellCasted();
  void GainStack();
  void MakePrimary(AbilityList firstOf) const;
  bool RestorePrimaryAbility() const;  // false if it never changes it

  uint32_t stacks_ = Record().startingStacks;
  Subscription onBoostCasted_;
};

}  // namespace vorn

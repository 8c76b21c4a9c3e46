// Effects that change the damage of attacks, or send some of it back. They also act on the attacks
// of all who descend from their bearer.
#pragma once

#include "records/config/combat.h"
#include "sim/combat/effects/entity_effect.h"

namespace vorn {

enum class AttackSide : uint8_t { Production, Receiving };

// Adds to or multiplies the damage that its bearer deals, or that it takes. Each time it does, it
// may steal life, cast abilities and apply effects.
class EntityDmgModifierEffect : public EntityEffect {
 public:
  EntityDmgModifierEffect(const config::EffectTemplate& effectTemplate, AttackSide side);

  AttackSide Side() const { return side_; }
  const config::DamageModifierEffect& Record() const { return record_; }

  bool ProduceAttack(AttackData& attack) override;
  bool ReceiveAttack(AttackData& attack) override;
  bool AddsToProducedDamage() const override { return record_.additive; }
  void ApplyToEntityStatSetting(EffectStats& stats) const override;

 private:
  bool DoModification(AttackData& attack);
  bool Concerns(const AttackData& attack) const;
  float ModifiedDamage(const AttackData& attack) const;
  void React(AttackData& attack);
  CastData& CastAlong(const AttackData& attack) const;

  const config::DamageModifierEffect& record_;
  const AttackSide side_;
  bool locked_ = false;  // it leaves alone the attacks that come of its own reaction
};

// Gives a spawned troop a share of the health and the strength of who spawned it. The health stays.
class EntityTakePercentageFromProducerEffect
    : public EffectOf<&config::EffectTemplate::takePercentageFromProducer> {
 public:
  using EffectOf::EffectOf;
  void SetParent(TileEntity& parent) override;
  bool ProduceAttack(AttackData& attack) override;
};

// Deals a share of the damage taken to the attacker, and takes none the less for it.
class EntityReflectDmgEffect : public EffectOf<&config::EffectTemplate::reflectDmgEffect> {
 public:
  using EffectOf::EffectOf;
  bool ReceiveAttack(AttackData& attack) override;

 private:
  bool CanReflectTo(const TileEntity& source) const;
};

}  // namespace vorn

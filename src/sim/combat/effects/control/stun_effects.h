// Effects that keep their bearer from acting and push it away from their producer.
#pragma once

#include "sim/combat/effects/entity_effect.h"

namespace vorn {

class EntityStunEffect : public EntityEffect {
 public:
  // Whether a stun or a dodge can take hold of it now.
  static bool AppliesTo(const TileEntity& target);

  explicit EntityStunEffect(const config::EffectTemplate& effectTemplate)
      : EntityEffect(effectTemplate) {}
  void SetParent(TileEntity& parent) override;
  void Tick(float deltaTime) override;
  bool NeedsTick() const override { return pushed_ || EntityEffect::NeedsTick(); }
  void OnRemoved() override;

  EntityStatusBusyReason BusyReason() const override { return EntityStatusBusyReason::Stunned; }
  bool BlockTechniqueDeploy() const override;  // not in its last moments

 protected:
  // Draws how far the bearer is pushed [tiles], and lets it react. There is a producer.
  virtual float CalculateKnockback();

 private:
  bool KnockbackAllowed() const;
  Vector3 KnockFromPoint() const;
  void StartKnockback();

  bool pushed_ = false;
  Vector3 knockbackVelocity_;  // [tiles/s]
};

// A stun that looks like the bearer's own leap back from a shot.
class EntityDodgeProjectileEffect : public EntityStunEffect {
 public:
  using EntityStunEffect::EntityStunEffect;

 protected:
  float CalculateKnockback() override;
};

}  // namespace vorn

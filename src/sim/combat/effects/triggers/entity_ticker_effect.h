// Damage or healing over time, and abilities cast at an interval. In a peaceful world it only runs
// out.
#pragma once

#include <optional>

#include "records/config/combat.h"
#include "sim/combat/effects/entity_effect.h"
#include "sim/combat/effects/interval_timer.h"

namespace vorn {

class EntityTickerEffect : public EffectOf<&config::EffectTemplate::tickingEffect> {
 public:
  using EffectOf::EffectOf;
  void ApplyMultiplier(float multiplier) override { multiplier_ = multiplier; }
  void SetParent(TileEntity& parent) override;
  void Tick(float deltaTime) override;
  bool NeedsTick() const override { return active_ || EntityEffect::NeedsTick(); }

 private:
  void TriggerEffectTick();
  config::DamageInfo CalculateTickDamage() const;
  void DealTickDamage() const;

  bool active_ = false;
  float multiplier_ = 1;
  IntervalTimer timer_;
  std::optional<config::DamageInfo> tickDamage_;  // fixed when it is first dealt
};

}  // namespace vorn

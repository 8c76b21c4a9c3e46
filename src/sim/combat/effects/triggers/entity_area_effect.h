// An aura: it keeps further effects on all who are near its bearer, for as long as they stay.
#pragma once

#include <optional>

#include "records/config/combat.h"
#include "sim/combat/effects/custom_effects_manager.h"
#include "sim/combat/effects/entity_effect.h"

namespace vorn {

class EntityAreaEffect : public EffectOf<&config::EffectTemplate::areaEffect> {
 public:
  using EffectOf::EffectOf;
  void SetParent(TileEntity& parent) override;
  void Tick(float deltaTime) override;
  bool NeedsTick() const override { return true; }
  void OnRemoved() override { manager_->RemoveAll(); }
  // Another aura has taken over: this one ends, and leaves what it applied to run out.
  void EffectHasBeenRefreshedFromElsewhere() override;

 private:
  void UpdateTargets();

  std::optional<CustomEffectsManager> manager_;  // once it is attached
  float delayLeft_ = 0;                          // [s]
};

}  // namespace vorn

// Gives the attacker mana at an interval, while the user owns its bearer.
#pragma once

#include "records/config/combat.h"
#include "sim/combat/effects/entity_effect.h"
#include "sim/combat/effects/interval_timer.h"

namespace vorn {

class EntityAbilityPointsEffect : public EffectOf<&config::EffectTemplate::abilityPoints> {
 public:
  using EffectOf::EffectOf;
  void Tick(float deltaTime) override;
  bool NeedsTick() const override { return true; }

 private:
  void GivePoints();

  IntervalTimer timer_;
};

}  // namespace vorn

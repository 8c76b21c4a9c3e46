// A fuse or a trap. Its timings come due one after the other; the current one fires as soon as
// enough enemies are near, and that ends the effect.
#pragma once

#include "records/config/combat.h"
#include "sim/combat/effects/entity_effect.h"

namespace vorn {

class EntityTimedAbilityEffect : public EffectOf<&config::EffectTemplate::timedAbilityEffect> {
 public:
  explicit EntityTimedAbilityEffect(const config::EffectTemplate& effectTemplate);
  void Tick(float deltaTime) override;
  bool NeedsTick() const override;
  void OnRemoved() override;

 private:
  using Timing = config::TimedAbilityEffectTiming;

  void TakeNextTimingIfDue();
  void ProcessActiveTiming();
  bool EnoughEnemiesNear(const Timing& timing) const;
  void TriggerTiming(std::string_view reason);

  SmallVector<const Timing*, 2> timings_;  // still to come, the next one first
  const Timing* activeTiming_ = nullptr;
  float time_ = 0;        // [s] since it was attached
  bool stopped_ = false;  // one has fired, or none is to come
};

}  // namespace vorn

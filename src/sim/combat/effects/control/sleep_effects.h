// Effects that take their bearer out of the fight for a while.
#pragma once

#include "records/config/combat.h"
#include "sim/combat/effects/entity_effect.h"

namespace vorn {

// The bearer does nothing, collides with nothing and is no target. Sleeps that overlap share one
// lock: it acts again when the first of them ends.
class EntitySleepEffect : public EffectOf<&config::EffectTemplate::sleep> {
 public:
  using EffectOf::EffectOf;
  void SetParent(TileEntity& parent) override;
  void OnRemoved() override;
};

// Like sleep, but troops also walk through a building, and it casts something when it is over.
class EntityDisruptionEffect : public EffectOf<&config::EffectTemplate::disruptEffect> {
 public:
  using EffectOf::EffectOf;
  void SetParent(TileEntity& parent) override;
  void OnRemoved() override;
};

// The bearer waits until it is attacked, or sees an enemy near by. It looks once a second of the
// world's clock, not of its own: a replay begins shortly before the first input.
class EntitySleepingGuardEffect : public EffectOf<&config::EffectTemplate::sleepingGuardEffect> {
 public:
  using EffectOf::EffectOf;
  void Tick(float deltaTime) override;
  bool NeedsTick() const override;
  void OnRemoved() override;
  bool ReceiveAttack(AttackData& attack) override;

 private:
  static constexpr uint32_t kTicksBetweenLooks = 10;

  void FallAsleep();
  bool IsEnemyNear() const;
  void Wake();

  bool started_ = false;
  bool awake_ = false;
};

}  // namespace vorn

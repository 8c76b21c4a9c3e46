// A second chance: it keeps the last seconds of its bearer's health and position, and sets the
// bearer back to the oldest of them when it is about to die.
#pragma once

#include "records/config/combat.h"
#include "sim/combat/effects/entity_effect.h"

namespace vorn {

class EntityTimeReverserEffect : public EffectOf<&config::EffectTemplate::timeReverser> {
 public:
  using EffectOf::EffectOf;
  void SetParent(TileEntity& parent) override;
  void Tick(float deltaTime) override;
  bool NeedsTick() const override { return rewindsLeft_ > 0 || EntityEffect::NeedsTick(); }
  void OnRemoved() override { onHealthChanged_.Reset(); }

 private:
  struct Moment {
    float health;
    Vector3 position;
  };

  float Frequency() const;
  void StartRecording();
  void RecordMoment();
  void OnHealthChanged();
  void Reverse();
  void EndFighterJetNavigation() const;

  bool recording_ = false;
  uint32_t rewindsLeft_ = 0;
  bool reversing_ = false;
  float startHealth_ = 0;
  float recordDelay_ = 0;           // [s]
  SmallVector<Moment, 8> history_;  // the oldest first
  size_t historyLength_ = 0;
  Subscription onHealthChanged_;
};

}  // namespace vorn

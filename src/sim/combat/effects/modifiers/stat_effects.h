// Effects that change one of their bearer's numbers as they come, and change it back as they go.
#pragma once

#include "records/config/combat.h"
#include "sim/combat/effects/entity_effect.h"

namespace vorn {

class EntityBonusHealthEffect : public EffectOf<&config::EffectTemplate::bonusHealth> {
 public:
  using EffectOf::EffectOf;
  void ApplyMultiplier(float multiplier) override { multiplier_ = multiplier; }
  void SetParent(TileEntity& parent) override;
  void OnRemoved() override;
  void ApplyToEntityStatSetting(EffectStats& stats) const override;

 private:
  float AmountFor(const config::EntityTemplate& entityTemplate) const;

  float multiplier_ = 1;
};

// Two of one template change the casting speed twice, but the walking speed once.
class EntitySpeedEffect : public EffectOf<&config::EffectTemplate::speedEffect> {
 public:
  using EffectOf::EffectOf;
  void SetParent(TileEntity& parent) override;
  void OnRemoved() override;
  void ApplyToEntityStatSetting(EffectStats& stats) const override;
};

class EntityRangeModifierEffect : public EffectOf<&config::EffectTemplate::rangeModifierEffect> {
 public:
  using EffectOf::EffectOf;
  void SetParent(TileEntity& parent) override;
  void OnRemoved() override;
};

// Only there to be seen: the battle's result takes the experience from the power core's records.
class EntityXpBoostEffect : public EffectOf<&config::EffectTemplate::xpBoost> {
 public:
  using EffectOf::EffectOf;
};

}  // namespace vorn

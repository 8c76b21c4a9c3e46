// Changes its bearer's chance to refuse abilities and effects. As it comes it may also shake off
// effects that are already there.
#pragma once

#include "records/config/combat.h"
#include "sim/combat/effects/entity_effect.h"

namespace vorn {

class EntityResistEffect : public EffectOf<&config::EffectTemplate::resistEffect> {
 public:
  using EffectOf::EffectOf;
  void SetParent(TileEntity& parent) override;
  float GetResistance(std::string_view resistType, float current) const override;
  float GetEffectResistance(std::string_view stackKey, float current) const override;

 private:
  float Modified(float resistance) const;
};

}  // namespace vorn

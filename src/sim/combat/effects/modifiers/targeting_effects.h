// Effects that change who aims at whom.
#pragma once

#include "records/config/combat.h"
#include "sim/combat/effects/entity_effect.h"

namespace vorn {

// What others take its bearer for.
class EntityModifyTagEffect : public EffectOf<&config::EffectTemplate::modifyTagEffect> {
 public:
  using EffectOf::EffectOf;
  void SetParent(TileEntity& parent) override;
  void OnRemoved() override;
};

// What its bearer goes for first. The last to come counts, and the first to go ends all.
class EntityPreferenceEffect : public EffectOf<&config::EffectTemplate::preferenceEffect> {
 public:
  using EffectOf::EffectOf;
  void SetParent(TileEntity& parent) override;
  void OnRemoved() override;
};

}  // namespace vorn

// A hack: the bearer picks its targets as one of the producer's side, and its own player cannot use
// its technique. It still belongs to him, and his enemies still attack it.
#pragma once

#include "records/config/combat.h"
#include "sim/combat/effects/entity_effect.h"

namespace vorn {

class SwitchOwnerEffect : public EffectOf<&config::EffectTemplate::switchOwnerEffect> {
 public:
  using EffectOf::EffectOf;
  void SetParent(TileEntity& parent) override;
  void OnRemoved() override;
  EntityStatusBusyReason UserAbilityBusyReason() const override {
    return EntityStatusBusyReason::Hacked;
  }

 private:
  void FightFor(EntityOwner& owner);

  bool switched_ = false;
  bool wasDefender_ = false;
};

}  // namespace vorn

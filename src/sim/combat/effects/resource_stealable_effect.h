// Lets the attacker loot a building: each hit takes the same share of what is stored as of the
// health, and the rest goes when the building does. Made by code, with no template and no time.
#pragma once

#include "sim/combat/effects/entity_effect.h"

namespace vorn {

class EntityResourceStorage;

class ResourceStealableEffect : public EntityEffect {
 public:
  void SetParent(TileEntity& parent) override;
  void OnRemoved() override;
  int32_t Priority() const override { return -1000; }  // it sees the damage that the others left
  bool ReceiveAttack(AttackData& attack) override;

 private:
  void GiveToAttacker(float share) const;

  EntityResourceStorage* storage_ = nullptr;
};

}  // namespace vorn

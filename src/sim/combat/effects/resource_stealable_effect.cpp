/*
 * Looks up the bearer's storage once, then passes part of it to the offensive owner at each hit
 * and the remainder at removal.
 */
#include "sim/combat/effects/resource_stealable_effect.h"

#include <algorithm>

#include "sim/combat/abilities/attack_data.h"
#include "sim/world/buildings/stores/entity_resource_storage.h"
#include "sim/world/entity/entity_status.h"

namespace vorn {

void ResourceStealableEffect::SetParent(TileEntity& parent) {
  EntityEffect::SetParent(parent);
  storage_ = parent.FindComponent<EntityResourceStorage>();
}

void ResourceStealableEffect::OnRemoved() {
  if (storage_) GiveToAttacker(1);
}

bool ResourceStealableEffect::ReceiveAttack(AttackData& attack) {
  if (!storage_) return false;
  // A hit of 25 at 100 health gives a quarter, one of 150 is capped at everything, and a heal
  // gives 0.
  GiveToAttacker(attack.damage > 0 ? std::min(1.0f, attack.damage / Status().Health()) : 0);
  return true;
}

void ResourceStealableEffect::GiveToAttacker(float share) const {
  if (EntityOwner* attacker = World().OffensiveOwner()) {
    storage_->TransferResourcePercent(share, *attacker);
  }
}

}  // namespace vorn

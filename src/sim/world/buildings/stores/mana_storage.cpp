/*
 * Reports a building's mana to every ManaAwareWorldComponent when it is killed and, with the
 * feature on, when it loses a health bar. SetParent looks for the EntityHealthBars once, so they
 * must already be on the entity by then.
 */
#include "sim/world/buildings/stores/mana_storage.h"

#include "sim/battle/mana_aware_world_component.h"
#include "sim/combat/effects/entity_effects.h"
#include "sim/world/buildings/stores/entity_health_bars.h"
#include "sim/world/entity/entity_status.h"

namespace vorn {

void ManaStorage::SetParent(TileEntity& parent) {
  EntityComponent::SetParent(parent);
  auto* bars = parent.FindComponent<EntityHealthBars>();
  if (bars && World().IsFeatureEnabled(ClientFeatureType::ManaPerHealthBar)) {
    onHealthChanged_ = Status().healthChanged.Subscribe([this, bars](EntityStatus&) {
      // Asking clears the flag, so later changes of health don't pay for the same bar twice.
      if (bars->TakeHealthBarChanged()) GiveOffMana();
    });
  }
  onKilled_ = Status().killed.Subscribe([this](EntityStatus&) { GiveOffMana(); });
}

int32_t ManaStorage::ManaGivenOff() const {
  return Effects().GetManaProduced(storedMana);
}

void ManaStorage::GiveOffMana() {
  const int32_t mana = ManaGivenOff();
  World().ForEachComponent<ManaAwareWorldComponent>(
      [&](ManaAwareWorldComponent& taker) { taker.GiveOffMana(Entity(), mana); });
}

}  // namespace vorn

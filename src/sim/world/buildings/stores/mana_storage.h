// The mana that a building gives off when it is destroyed and, if it has several health bars, for
// each of them that it loses.
#pragma once

#include <cstdint>

#include "sim/world/entity/entity_component.h"

namespace vorn {

class ManaStorage : public EntityComponent {
 public:
  explicit ManaStorage(int32_t mana) : storedMana(mana) {}
  void SetParent(TileEntity& parent) override;

  int32_t storedMana;            // given off in full each time
  int32_t ManaGivenOff() const;  // what the building's effects make of that

 private:
  void GiveOffMana();

  Subscription onHealthChanged_;
  Subscription onKilled_;
};

}  // namespace vorn

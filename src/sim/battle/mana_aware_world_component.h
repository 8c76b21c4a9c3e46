// How the mana that a falling building gives off reaches those who want it.
#pragma once

#include <cstdint>
#include <span>

#include "foundation/collections/event.h"

namespace vorn {

class TileEntity;

// Who collects mana: the attacker, or an effect on one of his units.
class ManaAwareEntity {
 public:
  virtual int32_t Mana() const = 0;
  virtual int32_t MaxMana() const = 0;
  virtual bool CanAbsorbMana(const TileEntity& giver, int32_t mana) const = 0;
  // Each of `shares` is offered the whole amount and decides what it takes.
  virtual void AbsorbMana(TileEntity& giver, int32_t totalManaAmount,
                          std::span<ManaAwareEntity* const> shares) = 0;

  Event<int32_t, TileEntity*> manaAdded;  // how much, and from whom if from anybody

 protected:
  ~ManaAwareEntity() = default;
};

// Who hands it out. In a battle that is the attacker's state; other worlds have nobody.
class ManaAwareWorldComponent {
 public:
  virtual void GiveOffMana(TileEntity& giver, int32_t mana) = 0;
  virtual void RegisterManaAware(ManaAwareEntity& component) = 0;  // twice is once
  virtual void UnregisterManaAware(ManaAwareEntity& component) = 0;

 protected:
  ~ManaAwareWorldComponent() = default;
};

}  // namespace vorn

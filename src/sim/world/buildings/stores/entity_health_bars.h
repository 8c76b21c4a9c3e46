// Counts the health bars that a building with several of them loses; mana and raid experience go by
// that. It belongs behind the building's ManaStorage, which so hears of a lost bar one change of
// health later, as recorded battles have it.
#pragma once

#include <cstdint>
#include <utility>

#include "sim/world/entity/entity_component.h"

namespace vorn {

class EntityHealthBars : public EntityComponent {
 public:
  void SetParent(TileEntity& parent) override;

  int32_t BarsLeft() const { return fullBars_ + 1; }
  float CurrentBarFill() const { return Count().fill; }  // from 0 to 1
  // A hit that takes several counts as one. What was lost before the first tick doesn't count.
  int32_t DestroyedHealthBars() const { return destroyedHealthBars_; }
  // Whether one was lost since this was last asked.
  bool TakeHealthBarChanged() { return std::exchange(healthBarChanged_, false); }

 private:
  struct Bars {
    int32_t full;
    float fill;  // of the one that is being emptied
  };

  Bars Count() const;
  void OnHealthChanged();

  int32_t fullBars_ = 0;  // behind the one that is being emptied
  int32_t destroyedHealthBars_ = 0;
  bool healthBarChanged_ = false;
  Subscription onHealthChanged_;
};

}  // namespace vorn

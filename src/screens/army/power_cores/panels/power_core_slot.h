// The place for a power core that a troop or a building has, as small panels on other screens show
// it.
#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <string>

#include "engine/scene/handle.h"
#include "screens/army/power_cores/power_core_steps.h"

namespace vorn {

class TileEntity;

class PowerCoreSlot {
 public:
  PowerCoreSlot() = default;  // of nobody
  explicit PowerCoreSlot(const config::TroopTemplate& troop);
  explicit PowerCoreSlot(const TileEntity& building);

  std::shared_ptr<PowerCore> CurrentPowerCore() const;  // null for none
  std::string PowerCoreName() const;                    // empty without one
  std::string EmptyPowerCoreDescription() const;        // why a troop should have one

  bool CanAssignPowerCore() const;
  int32_t UnlocksAt() const;  // the level that is still to come; -1 for none

  // Opens the selector. `closed` comes when the player leaves that.
  void CycleCores(const Tracked& owner, std::function<void()> closed) const;

  // ---- A troop that rests keeps its core until then, or until he pays ----
  bool IsResting() const;
  std::string ReturnTime() const;  // that is left; empty for one that has rested
  void SkipTroopReturnTime() const;

 private:
  const config::EntityTemplate* carrierTemplate_ = nullptr;
  PowerCoreCarrier carrier_;
};

}  // namespace vorn

// What the player does with his power cores: each sends its commands, and then shows what has come
// of it. Whoever was asked something first may call late; so nothing happens for a core that he no
// longer has, or whose time is up.
#pragma once

#include <cstdint>
#include <memory>
#include <vector>

#include "records/config/values.h"
#include "records/forward.h"

namespace vorn {

class PlayerPowerCores;
class PowerCore;

// Who is to carry a core: a troop line, or the building of that id.
struct PowerCoreCarrier {
  const config::TroopUpgradePath* line = nullptr;
  int32_t building = 0;

  // That it carries now; null for none.
  std::shared_ptr<PowerCore> FindCore(const PlayerPowerCores& cores) const;
};

namespace PowerCoreSteps {

void Equip(const std::shared_ptr<PowerCore>& core, const PowerCoreCarrier& carrier);
void Unequip(const std::shared_ptr<PowerCore>& core);  // there is nothing to be shown

// The first gives way to the second, which somebody else may carry.
std::vector<config::Resource> GetSwapCosts(const PowerCore& present, const PowerCore& incoming);
void Swap(const std::shared_ptr<PowerCore>& present, const std::shared_ptr<PowerCore>& incoming,
          const PowerCoreCarrier& carrier);

// None of them may be carried.
void Fuse(const std::shared_ptr<PowerCore>& target,
          const std::vector<std::shared_ptr<PowerCore>>& coresToFuse);

}  // namespace PowerCoreSteps
}  // namespace vorn

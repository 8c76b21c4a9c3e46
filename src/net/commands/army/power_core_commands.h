// The player equips and fuses power cores, and loses those whose time is up.
#pragma once

#include <cstdint>
#include <memory>
#include <string>

namespace vorn {

class OnlineState;
class PowerCore;
struct PowerCoreFusion;

// An id below 1 takes the core out of its building.
namespace AssignPowerCoreToBuildingCommand {
void Enqueue(OnlineState& online, const PowerCore& core, int32_t buildingId);
}

// An empty id takes the core off its troop.
namespace AssignPowerCoreToTroopCommand {
void Enqueue(OnlineState& online, const PowerCore& core, const std::string& troopUpgradePathId);
}

namespace FusePowerCoresCommand {
void Enqueue(OnlineState& online, const PowerCore& target, const PowerCoreFusion& fusion);
}

namespace RemoveExpiredPowerCoreCommand {
void Enqueue(OnlineState& online, const std::shared_ptr<PowerCore>& core);
}

}  // namespace vorn

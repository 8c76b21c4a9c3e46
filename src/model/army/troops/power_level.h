// How strong troops and bases are.
#pragma once

#include <cstdint>
#include <string>

#include "records/forward.h"

namespace vorn {

class HomeWorld;
class PlayerProfile;

// With the player's technique level of the troop and the power core that the player gave it. For
// others see config/entities/troop_progress.h.
int32_t GetTroopPower(const PlayerProfile& player, const config::TroopTemplate* troop);
// "Pwr 120"
std::string GetTroopPowerText(const PlayerProfile& player, const config::TroopTemplate* troop);

float GetDefensivePower(const HomeWorld& world);

}  // namespace vorn

/*
 * Gathers what a player adds to a troop, its technique level and its power core, and passes it to
 * the calculation that needs no player; the defensive power of a base is the plain sum over its
 * buildings.
 */
#include "model/army/troops/power_level.h"

#include "config/entities/troop_progress.h"
#include "foundation/text/lang.h"
#include "foundation/text/number_text.h"
#include "model/army/power_cores/player_power_cores.h"
#include "model/army/troops/player_troops.h"
#include "model/context/home_world.h"
#include "model/profile/player_profile.h"

namespace vorn {

int32_t GetTroopPower(const PlayerProfile& player, const config::TroopTemplate* troop) {
  const auto core = player.PowerCores().FindPowerCoreAssignedTroop(troop);
  // Without an assigned core the multiplier is 1, which leaves the power as it is.
  return GetTroopPower(troop, player.Troops().GetTechniqueLevelForTemplate(troop),
                       core ? core->PowerMultiplier() : 1);
}

std::string GetTroopPowerText(const PlayerProfile& player, const config::TroopTemplate* troop) {
  const std::string power = AddCommasToNumber(GetTroopPower(player, troop));
  return Lang::Tran("power-n-short", {{"Power", power}}, "Pwr [Power]");
}

float GetDefensivePower(const HomeWorld& world) {
  float sum = 0;
  for (const HomeBuilding& building : world.Buildings()) sum += building.building->defensivePower;
  return sum;
}

}  // namespace vorn

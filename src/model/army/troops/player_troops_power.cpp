// How strong a player's troops are together.

#include <algorithm>
#include <utility>

#include "config/entities/troops.h"
#include "config/game_data.h"
#include "foundation/collections/lists.h"
#include "foundation/logging/logger.h"
#include "model/army/squads/player_squads.h"
#include "model/army/troops/player_troops.h"
#include "model/army/troops/power_level.h"
#include "model/context/home_world.h"
#include "model/context/model_context.h"
#include "model/profile/player_profile.h"

namespace vorn {

// The kept values belong to one version. When the version has moved on, both powers and the slot
// count are dropped together, and the callers fill them in again through the returned reference.
PlayerTroops::Power& PlayerTroops::CurrentPower() const {
  if (power_.version != Version()) power_ = {Version(), {}, {}, 0};
  return power_;
}

PlayerTroops::PowerLevels PlayerTroops::RefreshPowerLevels() const {
  // A result is handed out again whatever the version is. The early return without a world stores
  // nothing, so a later call tries again.
  if (powerLevels_) return *powerLevels_;
  if (!Profile().World()) {
    Logger::WarnCh(LogChannels::Analytics, "can't determine power levels");
    return {};
  }
  powerLevels_ = PowerLevels{.defensive = GetDefensivePower(*Profile().World())};
  Logger::InfoCh(LogChannels::Analytics, "defensive: ", powerLevels_->defensive,
                 "offensive: ", powerLevels_->offensive, Profile().clide);
  return *powerLevels_;
}

int32_t PlayerTroops::GetCombinedPower() const {
  std::optional<int32_t>& combined = CurrentPower().combined;
  if (!combined) {
    // Zero is stored before the loop, so a player without unlocked troops also gets a kept result
    // and isn't worked out anew at each call.
    combined = 0;
    for (const config::TroopTemplate* troop : GetTroopsUnlockedAcrossAllFactions()) {
      *combined += GetTroopPower(Profile(), troop);
    }
  }
  return *combined;
}

int32_t PlayerTroops::GetMaxSquadPower() const {
  const int32_t slots = Profile().Squads().GetSlotsAvailable();
  Power& power = CurrentPower();
  // The slot count is a second key beside the version: going from 3 slots to 4 has the squad
  // picked again even if the version stayed the same.
  if (!power.maxSquad || power.slots != slots) {
    power.slots = slots;
    power.maxSquad = GetStrongestSquad().power;
  }
  return *power.maxSquad;
}

PlayerTroops::Squad PlayerTroops::GetStrongestSquad() const {
  Squad strongest;
  for (const config::FactionConfig& faction : Context().Data().factionConfigs) {
    Squad squad = GetStrongestSquad(faction.id);
    // On a tie the faction that comes first in the config stays.
    if (squad.power > strongest.power) strongest = std::move(squad);
  }
  return strongest;
}

PlayerTroops::Squad PlayerTroops::GetStrongestSquad(std::string_view factionId) const {
  std::vector<std::pair<int32_t, const config::TroopTemplate*>> troops;
  for (const config::TroopTemplate* troop : GetTroopsUnlocked(factionId)) {
    troops.emplace_back(GetTroopPower(Profile(), troop), troop);
  }
  std::stable_sort(troops.begin(), troops.end(),
                   [](const auto& a, const auto& b) { return a.first > b.first; });

  const int32_t slots = Profile().Squads().GetSlotsAvailable();
  Squad squad;
  std::vector<const config::TroopIdentityTemplate*> identities;
  for (const auto& [power, troop] : troops) {
    if (static_cast<int32_t>(squad.troops.size()) >= slots) break;
    // An identity fills one slot at most. As the strongest come first, its best troop gets the
    // place: with 2 slots and powers 90 and 80 of one identity and 70 of another, the squad has 90
    // + 70 = 160.
    if (Contains(identities, GetTroopIdentity(troop))) continue;
    identities.push_back(GetTroopIdentity(troop));
    squad.troops.push_back(troop);
    squad.power += power;
  }
  return squad;
}

}  // namespace vorn

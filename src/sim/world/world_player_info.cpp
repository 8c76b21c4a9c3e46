/*
 * Copies what a world needs from a player's profile into his entry, but keeps pointers to the
 * profile and its perks, so the profile must outlive the entry.
 */
#include "sim/world/world_player_info.h"

#include "model/profile/player_faction.h"
#include "model/profile/player_info.h"
#include "model/profile/player_perks.h"
#include "model/profile/player_profile.h"

namespace vorn {

void WorldPlayerInfo::SetProfile(PlayerProfile& from) {
  profile = &from;
  // A profile without a name leaves the name that was already here.
  if (!from.Name().empty()) name = from.Name();
  clide = from.clide;
  alliance = from.GetAlliance();
  perks = &from.Perks();
  faction = from.Faction().Faction();
  flag = nullptr;
  if (const config::PersonalFlag* own = from.Info().Flag()) flag = config::PersonalFlag(*own);
}

}  // namespace vorn

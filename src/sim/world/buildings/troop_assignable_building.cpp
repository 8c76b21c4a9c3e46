/*
 * Keeps the troop assigned to an outpost. SetParent takes it from the owner's profile and, when
 * there is an attacker, drops one that isn't available or looks up its power core. Without a
 * profile it leaves the field alone.
 */
#include "sim/world/buildings/troop_assignable_building.h"

#include "config/game_data.h"
#include "config/operations/entity_levels.h"
#include "model/army/power_cores/player_power_cores.h"
#include "model/army/troops/player_troops.h"
#include "model/profile/player_profile.h"
#include "sim/battle/setups/world_setup.h"
#include "sim/world/entity/entity_owner.h"

namespace vorn {

void TroopAssignableBuilding::SetParent(TileEntity& parent) {
  EntityComponent::SetParent(parent);
  const PlayerProfile* profile = Owner().PlayerInfo().profile;
  if (!profile) return;
  SetAssignedTroop(profile->Troops().GetTroopAssignedToBuilding(parent.Id()));
  if (!World().AttackerState() || !assignedTroop_) return;

  if (!profile->Troops().IsAvailableForOutpost(assignedTroop_)) {
    assignedTroop_ = nullptr;
  } else if (const auto core = profile->PowerCores().FindPowerCoreAssignedTroop(assignedTroop_)) {
    troopPowerCore_ = core->Template();
  }
}

void TroopAssignableBuilding::SetAssignedTroop(const config::TroopTemplate* troop) {
  assignedTroop_ = troop;
  // Owner() goes through the entity, so a troop set before SetParent is stored without an event.
  if (HasEntity()) Owner().outpostUpdated.Raise(*this);
}

void TroopAssignableBuilding::PopulateFromLayoutTO(const config::LayoutEntity& to) {
  // World() needs the entity, so SetParent must have run before a layout that names a troop is
  // read. The layout's troop then replaces the one from the profile.
  if (to.building && !to.building->campaignAssignedTroopId.empty() &&
      World().Rules().takesOutpostTroopsFromLayout) {
    assignedTroop_ = World().Data().GetTroopById(to.building->campaignAssignedTroopId);
  }
}

void TroopAssignableBuilding::PopulateToLayoutTO(config::LayoutEntity& to) const {
  to.building.Ensure().campaignAssignedTroopId = GetId(assignedTroop_);
}

}  // namespace vorn

/*
 * Answers taps on two of the buildings. Each handler returns true only when the tap led to
 * something: a due combiner opens the dialog, or the session user's own troops finished upgrades.
 * A missing user or profile gives false.
 */
#include "sim/world/buildings/special_buildings.h"

#include "model/army/combiners/player_combiners.h"
#include "model/army/troops/player_troops.h"
#include "model/context/model_context.h"
#include "model/profile/user_profile.h"
#include "sim/host/home_actions.h"
#include "sim/host/world_host.h"
#include "sim/world/entity/entity_owner.h"
#include "sim/world/world_player_info.h"

namespace vorn {

bool EntityCombinerLab::PressedOnCanvasView() {
  const UserProfile* user = World().Host().Context().user;
  if (!user || !user->Combiners().DueCombiner()) return false;
  World().Host().Home().ShowCombinerLabDialog();
  return true;
}

bool EntityBlacksmith::PressedOnCanvasView() {
  const PlayerProfile* profile = Owner().PlayerInfo().profile;
  return profile && profile->IsSessionUser() && profile->Troops().TryFinishUpgrades();
}

}  // namespace vorn

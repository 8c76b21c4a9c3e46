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
namespace {

// Of the one combiner that the lab shows.
bool HasWorkToComplete(PlayerCombiners& combiners) {
  Combiner* shown = combiners.Activated() ? combiners.ActiveCombiner() : combiners.FirstCombiner();
  if (!shown) return false;
  shown->CheckIfReadyToUpdateState();
  return shown->UnlockStatus() == Combiner::UnlockState::CanCompleteUnlock ||
         shown->LevelUpStatus() == Combiner::LevelUpState::ReadyToComplete ||
         shown->RankUpStatus() == Combiner::RankUpState::ReadyToComplete;
}

}  // namespace

bool EntityCombinerLab::PressedOnCanvasView() {
  const UserProfile* user = World().Host().Context().user;
  if (!user || !HasWorkToComplete(user->Combiners())) return false;
  World().Host().Home().ShowCombinerLabDialog();
  return true;
}

bool EntityBlacksmith::PressedOnCanvasView() {
  const PlayerProfile* profile = Owner().PlayerInfo().profile;
  return profile && profile->IsSessionUser() && profile->Troops().TryFinishUpgrades();
}

}  // namespace vorn

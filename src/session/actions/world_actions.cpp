/*
 * Ties the config's kinds of world action to the code that carries them out. Once registered, an
 * action of a listed kind that a script runs goes to RunWorldAction, together with the host and
 * its primary world.
 */
#include "session/actions/world_actions.h"

#include "session/actions/action_sequence.h"
#include "sim/battle/triggers/world_action_runners.h"
#include "sim/host/world_host.h"

namespace vorn {
namespace {

// The fold makes one Register call per kind. The lambda keeps a reference to the host and reads
// host.primary when an action runs, not when it is registered.
template <class... Kinds>
void RegisterEach(BaseActionsRunner& actions, WorldHost& host) {
  (actions.Register<Kinds>(
       [&host](const Kinds& action) { RunWorldAction(action, host, host.primary); }),
   ...);
}

}  // namespace

void RegisterWorldActions(BaseActionsRunner& actions, WorldHost& host) {
  using namespace config;
  RegisterEach<SetHudAction, PanCameraAction, ZoomCameraAction, LockCameraAction, ShakeCameraAction,
               WorldPauseAction, WorldVariableAction, WorldWaitAction, WorldAbilityAction,
               WorldDeployTroopAction, SetDeployZone, ManaAction, UseBoostAction,
               SetTroopSelectionAction, WorldBattleParamsAction, StartBattleAction, EndBattleAction,
               ClaimTutorialGiftAction>(actions, host);
}

}  // namespace vorn

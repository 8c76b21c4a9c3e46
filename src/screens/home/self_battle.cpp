#include "screens/home/self_battle.h"

#include "records/config/game.h"
#include "session/session.h"
#include "sim/battle/setups/attacks/battle_world_setup.h"
#include "sim/battle/setups/attacks/debug_battle_setup.h"
#include "view/travel/scene_transitions.h"

namespace vorn {

RoutineHandle GoToSelfBattle(const config::PrototypeConfig* prototype) {
  auto setup = CreateDebugBattleSetup<BattleWorldSetup>(Online().Host(), User(), {});
  setup->PopulateRewardsForBattleZone();
  setup->battleIntro = false;
  if (prototype) {
    Logger::Info("Loading prototype config", prototype->id);
    setup->SetPrototype(*prototype);
  }
  return Scenes().GoToWorldSetup(std::move(setup));
}

}  // namespace vorn

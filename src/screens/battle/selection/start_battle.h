// The ways into a battle, from the tap on what to fight to the travel there. Each runs by itself;
// the result tells whether it is still under way.
#pragma once

#include <functional>
#include <string>

#include "records/forward.h"
#include "system/routines/frame_routine.h"
#include "ui/curtain/transition.h"

namespace vorn {

class BasicDialog;
class PlayerCampaignNode;
class VornServiceResult;

// Looks for an opponent, has the player pay, and takes him there behind the curtain. He is told if
// there is nobody, or no connection, and is then taken home.
RoutineHandle StartPvPBattle(const config::BattleZoneTemplate& zone);
// Against anybody, as in a tournament. He is always asked for his squad.
RoutineHandle StartPvPBattle();

// For a base of the war that runs. Asking for it spends a strike, so he pays first.
RoutineHandle StartWarBattle(std::string nodeId);

// For a battle that can be fought and whose price the player has agreed to.
RoutineHandle StartCampaignBattle(const PlayerCampaignNode& node);

// While the server prepares a battle: its curtain in the squad's colours, with the versus screen.
Transition::Lock ShowBattleCurtain();
// Until the server has answered. Who waits long reads `text` over a bar.
FrameRoutine AwaitBehindCurtain(VornServiceResult result, std::string text);

// One doesn't come about: what was opened on the way there closes, `tell` shows why, if it can, and
// then he is taken home.
void EndWithoutBattle(const std::function<BasicDialog*()>& tell);

}  // namespace vorn

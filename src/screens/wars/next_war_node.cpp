/*
 * Takes the user to the next node he can attack in the war, either to fight or to scout. Both ways
 * look the node up at the moment of the call, and return an empty handle if there is none.
 */
#include "screens/wars/next_war_node.h"

#include <utility>

#include "foundation/text/lang.h"
#include "model/contests/user_contests.h"
#include "model/contests/war_stages.h"
#include "net/commands/contests/war_commands.h"
#include "screens/battle/selection/start_battle.h"
#include "screens/raids/raid_screen.h"
#include "session/session.h"
#include "sim/battle/setups/visits/visit_world_setup.h"
#include "ui/curtain/transition.h"
#include "ui/dialogs/basic_dialog.h"
#include "ui/dialogs/offline_utils.h"
#include "view/travel/scene_transitions.h"

namespace vorn {
namespace {

const WarProgress::Node* FindNextWarNode() {
  return User().Contests().War().GetPlayerNodeToAttack(/*checkStrikes=*/true);
}

void TellThatScoutingFailed() {
  BasicDialog::Show({.body = Lang::Tran("visitwarnode-fail-body", "Unable to scout base"),
                     .title = Lang::Tran("visitwarnode-fail-title", "Failed to scout"),
                     .headline = Lang::Tran("visitwarnode-fail-headline", "Failed to scout"),
                     .type = BasicDialog::DialogType::OneButton});
}

// Takes the node by value, since the routine goes on after its caller has returned and can't rely
// on a node that belongs to the war's progress.
FrameRoutine VisitWarNode(model::WarNodeTO node) {
  ScoutWarRivalCommand command(Online(), std::move(node));
  const VornServiceResult result = command.Execute();
  // Covers the screen while the answer is awaited. On success the lock moves on to the scene
  // change; otherwise it is released when the routine ends.
  Transition::Lock curtain = Transition::Show(TransitionType::Default);
  co_await result.Wait();
  if (auto setup = command.MakeWorldSetup(result)) {
    // Leaving the visit leads back to the raid screen.
    setup->exitOverride = ShowRaidScreenAfterBattle;
    Scenes().GoToWorldSetup(std::move(setup), {}, std::move(curtain));
  } else if (result.Offline()) {
    OfflineUtils::ShowOfflineDialog();
  } else {
    TellThatScoutingFailed();
  }
}

}  // namespace

RoutineHandle AttackNextWarNode() {
  const WarProgress::Node* node = FindNextWarNode();
  return node ? StartWarBattle(node->nodeId) : RoutineHandle();
}

RoutineHandle ScoutNextWarNode() {
  const WarProgress::Node* node = FindNextWarNode();
  return node ? Online().routines.Start(VisitWarNode(*node)) : RoutineHandle();
}

}  // namespace vorn

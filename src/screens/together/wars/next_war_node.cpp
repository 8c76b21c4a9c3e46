/*
 * Sends the user to the base due next, to attack or to scout it. Both ways look the base up at the
 * moment of the call and return an empty handle if there is none.
 */
#include "screens/together/wars/next_war_node.h"

#include <utility>

#include "model/contests/user_contests.h"
#include "model/contests/war_stages.h"
#include "net/commands/contests/war_commands.h"
#include "screens/battle/selection/start_battle.h"
#include "screens/home/visit_hud.h"
#include "screens/together/wars/raid_screen.h"
#include "session/session.h"
#include "sim/battle/setups/visits/visit_world_setup.h"
#include "ui/curtain/transition.h"

namespace vorn {
namespace {

const WarProgress::Node* FindNextWarNode() {
  return User().Contests().War().GetPlayerNodeToAttack(/*checkStrikes=*/true);
}

// Takes the node by value, since the routine runs on after the caller has returned and the war's
// progress may change meanwhile.
FrameRoutine VisitWarNode(model::WarNodeTO node) {
  ScoutWarRivalCommand command(Online(), std::move(node));
  const VornServiceResult result = command.Execute();
  // Drawn before the wait and then handed to GoScouting, so that it stays closed from one to the
  // other.
  Transition::Lock curtain = Transition::Show(TransitionType::Default);
  co_await result.Wait();
  auto setup = command.MakeWorldSetup(result);
  if (setup) setup->exitOverride = ShowWarAfterBattle;
  GoScouting(std::move(setup), result, std::move(curtain));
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

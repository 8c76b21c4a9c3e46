/*
 * Runs the steps of a script at once or after a delay, and keeps the tickets of delayed runs.
 */
#include "sim/host/battle_host.h"

#include "model/context/model_context.h"
#include "records/config/action.h"
#include "sim/battle/triggers/world_action_runners.h"
#include "sim/host/world_host.h"

namespace vorn {

void BattleHost::RunActions(WorldHost& host, TileWorld* world, ActionList actions) {
  for (const auto& action : actions) {
    if (action) RunWorldAction(*action, host, world);
  }
}

void BattleHost::RunActionsAfter(WorldHost& host, float seconds, ActionList actions) {
  // Tickets that have run out are cleared here, so the list doesn't grow with each delayed script.
  std::erase_if(waitingActions_, [](const auto& ticket) { return !ticket.IsWaiting(); });
  waitingActions_.push_back(host.Context().delayed.After(
      seconds, [this, &host, later = std::vector(actions.begin(), actions.end())] {
        RunActions(host, host.primary, later);
      }));
}

}  // namespace vorn

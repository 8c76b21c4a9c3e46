/*
 * Queues the choice of a faction and its confirmation, and applies each to the user in the builder
 * that fills the request.
 */
#include "net/commands/profile/faction_commands.h"

#include "foundation/logging/logger.h"
#include "model/profile/faction_choice.h"
#include "model/profile/player_faction.h"
#include "net/online_state.h"
#include "records/config/game.h"

namespace vorn {

void SelectFactionCommand::CreateAndEnqueue(OnlineState& online,
                                            const config::FactionConfig& faction) {
  online.Enqueue(ReqRepType::SelectFaction, [&](VornServiceReq& req) {
    req.selectFaction.Ensure().faction = faction.id;
    SelectFaction(online.User(), faction);
  });
}

bool ConfirmFactionCommand::CreateAndEnqueue(OnlineState& online,
                                             const config::FactionConfig& faction) {
  // Comes before the first use of User(), which is read for the held faction.
  if (!online.HasProfile()) return false;
  const config::FactionConfig* held = online.User().Faction().Faction();
  if (!held) {
    Logger::Error(62, "Cannot confirm faction, user has no faction");
    return false;
  }
  // Worked out before ConfirmFaction touches the user. The request carries just this flag and no
  // id: holding A and ending with B sends true, ending with A sends false.
  const bool swap = held->id != faction.id;
  online.Enqueue(ReqRepType::ConfirmFaction, [&](VornServiceReq& req) {
    req.confirmFaction.Ensure().swap = swap;
    ConfirmFaction(online.User(), swap);
  });
  return true;
}

}  // namespace vorn

// The player pays for a battle, or for a troop to be back from the last one. Whoever calls these
// has made sure that he can.
#pragma once

#include <cstdint>
#include <string>

#include "records/forward.h"

namespace vorn {

class OnlineState;
class PlayerCampaignNode;

// From this on the server counts the battle as running. Each cost may be null.
namespace PayForBattleCommand {
void EnqueueForPvP(OnlineState& online, const std::string& battleId, const config::Resource* cost);
void EnqueueForPointEvent(OnlineState& online, const std::string& battleId,
                          const config::Resource* cost);
void EnqueueForWarNode(OnlineState& online, const std::string& battleId,
                       const config::Resource* cost);
void EnqueueForAllianceRaid(OnlineState& online, const std::string& battleId,
                            const config::Resource* cost);
// Nothing for a battle that is free.
void EnqueueForCampaign(OnlineState& online, const PlayerCampaignNode& node);
}  // namespace PayForBattleCommand

namespace PayToSkipTroopReturnTimeCommand {
void CreateAndEnqueue(OnlineState& online, const std::string& troopId, const config::Resource* cost,
                      int64_t timeSkippedMs);
}

}  // namespace vorn

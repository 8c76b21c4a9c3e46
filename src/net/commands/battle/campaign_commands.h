// The start and the end of a campaign's battle. Its world pays for it, when the fighting begins.
#pragma once

#include <memory>

#include "records/net/model.h"

namespace vorn {

class CampaignWorldSetup;
class OnlineState;
class PlayerCampaignNode;
class TileWorld;

// The routine of the screen calls these in their order, and travels to the setup.
namespace StartCampaignCommand {
// Not when the tutorial or the level chooses them.
bool OffersTroopSelection(const PlayerCampaignNode& node);
// After that selection: the troops and the combiner with which the battle could be restored.
model::BattleSetupTO CreateInitialBattleSetup(const PlayerCampaignNode& node);
// Tells the server. Null, with an error in the log, for a node without a level.
std::unique_ptr<CampaignWorldSetup> LoadCampaign(OnlineState& online, PlayerCampaignNode& node,
                                                 const model::BattleSetupTO& initialBattleSetup);
}  // namespace StartCampaignCommand

// It runs inside the world's last tick.
namespace SaveCampaignCommand {
void CreateAndEnqueue(OnlineState& online, PlayerCampaignNode& node, TileWorld& world);
}

}  // namespace vorn

// Work on the buildings of the home base: placing, upgrading and removing, finishing and skipping.
// Work that takes no time is finished by the command that starts it.
#pragma once

#include <string>

#include "records/forward.h"
#include "sim/world/space/tile_position.h"

namespace vorn {

class EntityBuilding;
class OnlineState;
class TileEntity;

namespace StartBuildingCommand {
TileEntity& CreateAndEnqueue(OnlineState& online, const config::BuildingTemplate& building,
                             TilePosition place);
}

namespace StartUpgradeBuildingCommand {
// No target: the removal of an obstacle. Nothing for a building with work in progress.
void CreateAndEnqueue(OnlineState& online, EntityBuilding& building,
                      const config::BuildingTemplate* target);
}  // namespace StartUpgradeBuildingCommand

// Both give the rewards at once, and change the building as soon as its new model is loaded. They
// give false for one that has no work to finish, or isn't the user's.
namespace FinishBuildingWorkCommand {
bool Enqueue(OnlineState& online, EntityBuilding& building);
}

namespace PayToSkipBuildingWorkCommand {
bool Enqueue(OnlineState& online, EntityBuilding& building, const std::string& transactionId);
}

}  // namespace vorn

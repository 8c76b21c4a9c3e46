// Where the buildings of the home base stand, how they look, who guards them and how they are
// charged. Nothing is sent for a building that is gone, or isn't the user's.
#pragma once

#include <span>
#include <string>

#include "records/forward.h"

namespace vorn {

class EntityBuilding;
class EntityBuildingCharges;
class OnlineState;
class TroopAssignableBuilding;

namespace EditVillageCommand {
// The buildings have moved already.
void CreateAndEnqueue(OnlineState& online, std::span<const model::MoveBuildingTO> moves);
}  // namespace EditVillageCommand

namespace SwitchBuildingVariantCommand {
void Enqueue(OnlineState& online, const EntityBuilding& building, const std::string& variant);
}

namespace AssignTroopToBuildingCommand {
void Enqueue(OnlineState& online, const TroopAssignableBuilding& outpost,
             const config::TroopTemplate* troop);  // null: nobody
}

namespace ChargeBuildingCommand {
// Buys the next charge once the player can pay, which may take dialogs.
void TryAndEnqueue(OnlineState& online, const EntityBuildingCharges& charges);
}  // namespace ChargeBuildingCommand

}  // namespace vorn

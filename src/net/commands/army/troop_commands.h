// The player's troops grow: by experience, by a stage in the workshop, and in their techniques. A
// troop is named by the id of the level that it has; for one he lacks nothing is queued.
#pragma once

#include <cstdint>
#include <string>

#include "records/forward.h"

namespace vorn {

class OnlineState;

// Nothing is queued at the last level, or unless the slot is free.
namespace StartUpgradeTroopStageCommand {
void CreateAndEnqueue(OnlineState& online, const config::TroopTemplate& source, int32_t slot);
}

// Nothing is queued unless a stage is running. This one also has the new level shown.
namespace FinishUpgradeTroopStageCommand {
void StartSequence(OnlineState& online, const std::string& troopId, int64_t timestamp);
}
// Gives the level that the troop has reached, for the sender to show; else null.
namespace PayToSkipUpgradeTroopStageCommand {
const config::TroopTemplate* StartSequence(OnlineState& online, const std::string& troopId);
}

namespace UpgradeTroopInstantCommand {
void CreateAndEnqueue(OnlineState& online, const std::string& troopId,
                      const model::BattleResultTO* battle = nullptr);
}

namespace UpgradeTechniqueCommand {
void CreateAndEnqueue(OnlineState& online, const std::string& troopId);
}

namespace UnlockWorkshopSlotCommand {
void CreateAndEnqueue(OnlineState& online, int32_t slot);
}

// Only the reply changes how many squads the player may have.
namespace RefreshSquadSlotUnlocksCommand {
void Enqueue(OnlineState& online);
}

}  // namespace vorn

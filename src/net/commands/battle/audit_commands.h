// What keeps the server's view of battles in step with the client's: the squads, a battle while it
// runs, and what the player has taken note of afterwards.
#pragma once

#include <string>
#include <vector>

#include "records/config/enums.h"
#include "records/forward.h"

namespace vorn {

class OnlineState;
struct OngoingBattleInput;

// One setup for each squad. The profile has them already.
namespace UpdatePreviousBattleSetupCommand {
void CreateAndEnqueue(OnlineState& online,
                      const std::vector<model::BattleSetupTO>& squadSelections);
}

// From these two the server can give an interrupted battle back; see sim/battle/restored_battle.h.
namespace RecordOngoingBattleStart {
void CreateAndEnqueue(OnlineState& online, const std::string& battleId,
                      config::BattleType battleType, const model::BattleReplayTO& squad);
}
namespace RecordOngoingBattleInput {
void CreateAndEnqueue(OnlineState& online, const OngoingBattleInput& tick);
}

// Settles the attacks on the user's base that aren't settled yet.
namespace ReconcileAttacksCommand {
void CreateAndEnqueue(OnlineState& online);
}

// Adjusts the user's honour for that stage of the elite mode, which is over.
namespace ReconcileEliteStageCommand {
void CreateAndEnqueue(OnlineState& online, const config::ContestTemplate& contest,
                      const config::ContestStage& stage);
}

}  // namespace vorn

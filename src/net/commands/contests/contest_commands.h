// Entering a contest, and getting it to move on.
#pragma once

#include <optional>
#include <string>

#include "net/client/service_command.h"
#include "records/config/meta.h"

namespace vorn {

class OnlineState;

// For a tournament, a league or the elite mode; see ContestStageBase::StartContest. It holds the
// curtain, and the state in the reply is applied whatever its status.
namespace StartContestCommand {
// Throws std::invalid_argument for a contest of any other type.
VornServiceResult Request(OnlineState& online, const config::ContestTemplate& contest);
// Why the server has refused, for the player. None when it hasn't, or hasn't answered.
std::optional<std::string> GetFailureText(const VornServiceResult& result);
}  // namespace StartContestCommand

// If the stage is over indeed, a notification follows.
namespace NudgeContestCommand {
void CreateAndEnqueue(OnlineState& online, const std::string& contestId,
                      const config::ContestTemplate& contest, const config::ContestStage& stage);
}

// Ends the wait for the next contest of that type, once the player can and will pay for it.
namespace PayToSkipContestCommand {
void TryAndEnqueue(OnlineState& online, config::ContestType type);
}

}  // namespace vorn

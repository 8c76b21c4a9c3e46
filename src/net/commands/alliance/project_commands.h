// The projects of an alliance: how they stand, giving to one, and paying to give again at once.
// There is no screen for them yet.
#pragma once

#include <cstdint>
#include <optional>
#include <string>

#include "net/client/service_command.h"

namespace vorn {

class Alliance;
class AllianceProjectStatus;
class OnlineState;

namespace GetAllianceProjectsCommand {
// With a project's id the reply also tells what each member gave to that one. The free ones of the
// user's alliance are then completed.
VornServiceResult Request(OnlineState& online, Alliance& alliance,
                          const std::string& projectTemplateId = {});
}  // namespace GetAllianceProjectsCommand

namespace ContributeToAllianceProjectCommand {
// Behind the curtain. The amount is spent at once, also when this ends offline.
VornServiceResult Request(OnlineState& online, const config::AllianceProjectTemplate& project,
                          int32_t amount, int64_t contributionTime);  // [Unix ms]
// Sends the one empty donation that a project of the user's alliance needs when it costs nothing.
// None when nothing was sent.
std::optional<VornServiceResult> TryAutoComplete(OnlineState& online,
                                                 AllianceProjectStatus& status);
}  // namespace ContributeToAllianceProjectCommand

namespace PayToSkipAllianceProjectCooldownCommand {
void CreateAndEnqueue(OnlineState& online, const config::AllianceProjectTemplate& project,
                      const config::Resource& paid, int32_t secsToFinish);
}

}  // namespace vorn

// The way into an alliance: the player finds one and applies, an officer answers, and when the news
// of an approval comes the membership is claimed.
#pragma once

#include <string>

#include "net/client/service_command.h"

namespace vorn {

class Alliance;
class OnlineState;

namespace SearchAllianceCommand {
// Without a faction, among those of all.
VornServiceResult Request(OnlineState& online, const std::string& searchTerm,
                          const config::FactionConfig* faction = nullptr);
}  // namespace SearchAllianceCommand

namespace GetAllianceRecommendationsCommand {
VornServiceResult Request(OnlineState& online);
}

namespace RequestJoinAllianceCommand {
// Behind the curtain; the user must have left his alliance before. When the server takes the
// application, the profile's `membershipRequest` holds it.
VornServiceResult Request(OnlineState& online, const Alliance& alliance,
                          const std::string& message);
bool WasAccepted(const VornServiceResp& resp);
// What to tell the player when it wasn't.
std::string GetRefusalText(const VornServiceResp& resp, const std::string& allianceName);
// The same before he asks, as far as this device knows. Empty if nothing speaks against it.
std::string ForeseeRefusal(const Alliance& alliance);
}  // namespace RequestJoinAllianceCommand

namespace CancelAllianceJoinCommand {
void Enqueue(OnlineState& online, const std::string& allianceId);
}

namespace ApproveMembershipCommand {
void Approve(OnlineState& online, const std::string& clide);
void Decline(OnlineState& online, const std::string& clide, const std::string& message);
}  // namespace ApproveMembershipCommand

namespace ClaimMembershipCommand {
void CreateAndEnqueue(OnlineState& online, const std::string& allianceId);
}

}  // namespace vorn

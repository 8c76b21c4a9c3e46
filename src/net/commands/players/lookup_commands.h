// Looking at other players, and complaining about them. None of it costs the user anything.
#pragma once

#include <memory>
#include <string>

#include "net/client/service_command.h"

namespace vorn {

class Alliance;
class OnlineState;
class VisitWorldSetup;

namespace GetPlayerCommand {
// In mocked play everybody is the user.
VornServiceResult Request(OnlineState& online, const std::string& clide);
// The base to travel to; null when that has ended without one.
std::unique_ptr<VisitWorldSetup> MakeWorldSetup(OnlineState& online,
                                                const VornServiceResult& result,
                                                bool canHaveUpgradingState);
}  // namespace GetPlayerCommand

namespace GetOnlineStatusCommand {
// When the members of the user's alliance were last seen; the reply goes into that one's list.
VornServiceResult Request(OnlineState& online, Alliance& alliance);
}  // namespace GetOnlineStatusCommand

namespace CollectionsOverviewCommand {
// The user's ranks among collectors; the reply goes into his collections.
void Enqueue(OnlineState& online);
}  // namespace CollectionsOverviewCommand

namespace ReportOffenceCommand {
// `srcNotification` brought the offending line, if it is about one.
void ReportPlayer(OnlineState& online, const std::string& clide, commands::ReportReason reason,
                  const commands::NotificationTO* srcNotification = nullptr);
void ReportAllianceName(OnlineState& online, const std::string& allianceId);
}  // namespace ReportOffenceCommand

}  // namespace vorn

// Tell the server of the player's settings and of his device. What they report has changed already.
#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "net/client/service_command.h"

namespace vorn {

class OnlineState;

namespace UpdateDisabledNotificationsCommand {
void CreateAndEnqueue(OnlineState& online, const std::vector<config::NotificationPref>& disabled);
}

// When the player last agreed to the prompt, and when he last sent it away. [Unix ms]
namespace UpdatePushNotificationTimesCommand {
void CreateAndEnqueue(OnlineState& online, int64_t confirmedTime, int64_t dismissedTime);
}
namespace UpdateRateGameCommand {
void CreateAndEnqueue(OnlineState& online, int64_t confirmedTime, int64_t dismissedTime,
                      const std::string& clientVersion);
}

namespace UpdateSwitchesCommand {
void CreateAndEnqueue(OnlineState& online, const std::vector<std::string>& switches);
}

namespace UpdateRoostersCommand {
void CreateAndEnqueue(OnlineState& online, const std::vector<model::RoosterDataTO>& roosters);
}

// What the install is owed to, as the attribution service tells it. Nothing without a profile.
namespace UpdateKochavaAttributionCommand {
void CreateAndEnqueue(OnlineState& online, const std::string& jsonPayload);
}

// For push messages.
namespace RegisterDeviceCommand {
VornServiceResult CreateAndEnqueue(OnlineState& online, const std::string& deviceToken);
}

// Fetches a config database through the game service, without waiting for the flush interval.
namespace GetCMSCommand {
VornServiceResult CreateAndEnqueue(OnlineState& online, commands::ReqGetCMS::CMSType cmsType,
                                   const std::string& version);
}

}  // namespace vorn

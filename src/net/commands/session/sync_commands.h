// The calls that carry no deed of the player: they fetch his state, and keep the news coming.
#pragma once

#include <cstdint>
#include <string>

#include "net/client/service_command.h"

namespace vorn {

class DeviceSettings;
class OnlineState;

// The reply is the whole player, and the versions of the config to play with.
namespace SyncCommand {
VornServiceResult Request(OnlineState& online, int32_t overrideTutorialGroup);

model::AdsTrackingId CreateAdsTrackingId(OnlineState& online);
// The stored one; else that of the locale, which is stored then. Empty when it names none.
std::string GetCountryCode2LetterIso3166(DeviceSettings& settings, const std::string& locale);
}  // namespace SyncCommand

// Which faction and troops the player has, to load their assets early. For a player whom the server
// doesn't know it may end without a reply.
namespace PreSyncCommand {
VornServiceResult Request(OnlineState& online);
}

// Says nothing: the reply to its batch brings notifications and the live config.
namespace PollCommand {
VornServiceResult Request(OnlineState& online);
}

}  // namespace vorn

// Which of the config's device records are meant for a device.
#pragma once

#include <cstdint>
#include <string_view>

#include "records/forward.h"

namespace vorn {

// One expression a line, in any case: "*part*", "*end", "start*" or the whole name.
bool MatchesDeviceExpression(std::string_view model, std::string_view expressions);

// By priority: the first that names the model, else the first whose memory the device has, else the
// last. A config without profiles gives a record of defaults.
const config::DeviceProfileTemplate& GetMatchingProfile(const config::GameConfig& config,
                                                        std::string_view model, int32_t memoryMb);

}  // namespace vorn

// What analytics events say of the player and of his device, whatever they are about.
#pragma once

#include <cstdint>
#include <string_view>

#include "model/context/analytics.h"

namespace vorn {

// A parameter, and the preference that holds it: the first session of this version. [Unix ms]
inline constexpr char kAppInstallTime[] = "app_install_time";

void AddStandardParams(AnalyticsParameters& parameters);  // what is there already stays
void AddDeviceParams(AnalyticsParameters& parameters);    // these overwrite

int32_t AnalyticsInteger(std::string_view text);  // 0 for what is no decimal integer

}  // namespace vorn

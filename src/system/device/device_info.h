// What the operating system tells of the device.
#pragma once

#include <cstdint>
#include <filesystem>
#include <string>

#include "foundation/text/number_text.h"

namespace vorn {

std::string DeviceModel();
std::string OperatingSystem();  // its name and release

// As "en_GB"; empty when the user has chosen none.
std::string SystemLocale();

// How numbers are written in a locale, such as "de-DE" or "en_GB".
NumberFormat NumberFormatOf(const std::string& locale);

// What may still be written there. When the system doesn't tell, that is logged and the answer is
// plenty, so that downloads go ahead.
int64_t GetAvailableDiskSpaceBytes(const std::filesystem::path& folder);

}  // namespace vorn

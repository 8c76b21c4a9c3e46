// Versions of the application, such as "1.10.2".
#pragma once

#include <cstdint>
#include <string_view>
#include <vector>

namespace vorn {

// A part that is no number counts as 0.
std::vector<int32_t> ParseVersion(std::string_view version);

// Above 0 when the second is newer, below when it is older. "1.2.0" is newer than "1.2".
// Nobody needs it yet.
int64_t CompareVersions(std::string_view first, std::string_view second);

}  // namespace vorn

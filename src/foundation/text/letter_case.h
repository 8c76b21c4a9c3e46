// Upper and lower case for the alphabets that have it: Latin, Greek, Cyrillic and Armenian. The
// same on every device, whatever its language.
#pragma once

#include <string>
#include <string_view>

namespace vorn {

std::string ToLower(std::string_view text);
std::string ToUpper(std::string_view text);
bool EqualsIgnoreCase(std::string_view a, std::string_view b);

}  // namespace vorn

// Which script a character belongs to, for counting the scripts that players write their names in.
#pragma once

#include <string_view>

namespace vorn {

// The name of its block in Unicode 7.0, such as "Basic Latin"; empty where that version has none.
std::string_view GetCharacterRangeName(char16_t unit);

}  // namespace vorn

// Which characters may stand in what the player types.
#pragma once

#include <string_view>

namespace vorn {

// Letters and digits of the Basic Multilingual Plane, with single blanks after the words.
bool IsValidNameInput(std::string_view text);

}  // namespace vorn

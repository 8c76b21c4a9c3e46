// How long the name of a player may be. Which characters it may have is up to the fields in which
// names are typed.
#pragma once

#include <string_view>

#include "records/forward.h"

namespace vorn {

// Blanks at the ends don't help a short name, but they can make it too long.
bool HasValidNameLength(const config::Globals& globals, std::string_view name);

// Without blanks at the ends, and cut to what a name may have.
std::string_view CropName(const config::Globals& globals, std::string_view name);

}  // namespace vorn

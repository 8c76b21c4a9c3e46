// The config's colours, which are written RRGGBB or AARRGGBB.
#pragma once

#include <string>
#include <string_view>

#include "foundation/math/color.h"

namespace vorn::CmsConverter {

// Transparent black for an empty text, and with an error in the log for one that is no colour.
Color ParseColor(std::string_view text);

// Six digits for an opaque colour, otherwise eight.
std::string ToString(const Color& color);

}  // namespace vorn::CmsConverter

// Colours as hexadecimal digits: six (RRGGBB) for an opaque one, eight (AARRGGBB) with an alpha.
#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "foundation/math/color.h"

namespace vorn {

// Transparent black for an empty text, nothing for one that is no colour.
std::optional<Color> ParseColorText(std::string_view text);

// The same, with transparent black for both.
Color GetColorFromHexString(std::string_view text);

// RRGGBB. The alpha is left out.
std::string GetHexFromColor(const Color& color);

}  // namespace vorn

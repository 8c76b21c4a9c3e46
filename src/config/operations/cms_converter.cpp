/*
 * Turns colour texts of the config into colours and back, with one byte in hex for each part.
 */
#include "config/operations/cms_converter.h"

#include <fmt/format.h>

#include <algorithm>

#include "foundation/logging/logger.h"
#include "foundation/math/rounding.h"
#include "foundation/text/color_text.h"
#include "foundation/text/split.h"

namespace vorn::CmsConverter {

Color ParseColor(std::string_view text) {
  constexpr int32_t kBadColour = 46;
  if (const std::optional<Color> color = ParseColorText(text)) return *color;
  Logger::ErrorCh(LogChannels::Config, kBadColour, "Could not parse colour string", Trim(text));
  return {};
}

std::string ToString(const Color& color) {
  const auto digits = [](float part) {
    // 0.5 makes 127.5, which rounds to 128 and gives 80. The clamp keeps parts outside 0 to 1 at
    // two digits.
    return fmt::format("{:02X}", std::clamp(RoundToEvenInt(part * 255), 0, 255));
  };
  return (color.a == 1 ? "" : digits(color.a)) + digits(color.r) + digits(color.g) +
         digits(color.b);
}

}  // namespace vorn::CmsConverter

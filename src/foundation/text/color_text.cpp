/*
 * Reads colours from hexadecimal digits and writes them back, with ParseColorText doing the work
 * for both readers.
 */
#include "foundation/text/color_text.h"

#include <fmt/format.h>

#include <algorithm>
#include <charconv>

#include "foundation/math/rounding.h"
#include "foundation/text/split.h"

namespace vorn {

std::optional<Color> ParseColorText(std::string_view text) {
  const std::string_view digits = Trim(text);
  if (digits.empty()) return Color();
  const char* end = digits.data() + digits.size();
  uint32_t value = 0;
  const auto result = std::from_chars(digits.data(), end, value, 16);
  // from_chars stops at the first character that is no digit, so it must have reached the end. The
  // size check also refuses long runs of leading zeros.
  if (digits.size() > 8 || result.ec != std::errc() || result.ptr != end) return std::nullopt;

  const auto part = [value](int shift) {
    return static_cast<float>((value >> shift) & 0xFF) / 255;
  };
  // Six digits or fewer are opaque, so "FF" is blue; "80FF0000" is red with an alpha of 128/255.
  return Color{part(16), part(8), part(0), digits.size() < 7 ? 1 : part(24)};
}

Color GetColorFromHexString(std::string_view text) {
  return ParseColorText(text).value_or(Color());
}

std::string GetHexFromColor(const Color& color) {
  const auto part = [](float value) { return std::clamp(TruncateToInt(value * 255), 0, 255); };
  return fmt::format("{:02X}{:02X}{:02X}", part(color.r), part(color.g), part(color.b));
}

}  // namespace vorn

// Text as a part of a web or mail address.
#pragma once

#include <fmt/format.h>

#include <cctype>
#include <string>
#include <string_view>

namespace vorn {

// All but letters, digits and "-_.~" as %XX, blanks too.
inline std::string UrlEscape(std::string_view text) {
  std::string escaped;
  for (const unsigned char byte : text) {
    const bool plain = byte < 0x80 && (std::isalnum(byte) || std::string_view("-_.~").find(byte) !=
                                                                 std::string_view::npos);
    escaped += plain ? std::string(1, static_cast<char>(byte)) : fmt::format("%{:02X}", byte);
  }
  return escaped;
}

// "&body=" and the text, for an address; nothing for an empty text.
inline std::string URLPart(std::string_view prefix, std::string_view body) {
  return body.empty() ? "" : std::string(prefix) + UrlEscape(body);
}

}  // namespace vorn

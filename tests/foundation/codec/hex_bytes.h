// Bytes as the tests write them: "08 96 01".
#pragma once

#include <cstdio>
#include <string>
#include <string_view>

// Steps by three, two digits and a separator that is not looked at. A single digit left at the end
// is dropped.
inline std::string FromHex(std::string_view text) {
  std::string bytes;
  for (size_t i = 0; i + 1 < text.size(); i += 3) {
    bytes += static_cast<char>(std::stoi(std::string(text.substr(i, 2)), nullptr, 16));
  }
  return bytes;
}

inline std::string ToHex(std::string_view bytes) {
  std::string text;
  for (const char byte : bytes) {
    // Two digits, the space and the closing zero. Without the cast a negative char would print as
    // eight digits.
    char digits[4];
    std::snprintf(digits, sizeof digits, "%02X ", static_cast<unsigned char>(byte));
    text += digits;
  }
  if (!text.empty()) text.pop_back();
  return text;
}

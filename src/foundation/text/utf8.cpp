/*
 * Checks, repairs, measures and cuts UTF-8 through one strict decoder. Decode yields a code point
 * or reports a malformed sequence; IsUtf8 stops at that report, while NextCodePoint turns it into
 * U+FFFD and lets the walk go on. The other walks are loops over NextCodePoint, which passes at
 * least one byte a call, so they come to an end.
 */
#include "foundation/text/utf8.h"

#include <cstdint>
#include <cstring>

namespace vorn {
namespace {

constexpr char32_t kReplacement = 0xFFFD;

// Cheaper than decoding, and true of nearly every text.
bool IsAscii(std::string_view text) {
  const auto eightAt = [&](size_t place) {
    uint64_t eight;
    std::memcpy(&eight, text.data() + place, 8);
    return eight;
  };
  // ORs all bytes together, so that one test of the top bits finds a byte of 0x80 or more
  // anywhere.
  uint64_t bits = 0;
  if (text.size() < 8) {
    for (const char byte : text) bits |= static_cast<uint64_t>(byte);
  } else {
    // The last eight bytes are read on their own and may overlap the loop's: nine bytes are read
    // as 0 to 7 and 1 to 8, without passing the end.
    for (size_t i = 0; i < text.size() - 8; i += 8) bits |= eightAt(i);
    bits |= eightAt(text.size() - 8);
  }
  return (bits & 0x8080808080808080u) == 0;
}

// Reads one character; false for a malformed one, of which `position` has then passed the valid
// start.
bool Decode(std::string_view text, size_t& position, char32_t& code) {
  // The position must be below text.size() here, as the loops of the callers ensure.
  const auto lead = static_cast<uint8_t>(text[position++]);
  if (lead < 0x80) {
    code = lead;
    return true;
  }
  int more;
  // The narrower ranges after E0, ED, F0 and F4 keep out overlong forms, surrogates and anything
  // above U+10FFFF.
  uint8_t low = 0x80, high = 0xBF;  // what the second byte may be
  if (lead >= 0xC2 && lead <= 0xDF) {
    more = 1;
    code = lead & 0x1F;
  } else if (lead >= 0xE0 && lead <= 0xEF) {
    more = 2;
    code = lead & 0x0F;
    if (lead == 0xE0) low = 0xA0;
    if (lead == 0xED) high = 0x9F;
  } else if (lead >= 0xF0 && lead <= 0xF4) {
    more = 3;
    code = lead & 0x07;
    if (lead == 0xF0) low = 0x90;
    if (lead == 0xF4) high = 0x8F;
  } else {
    return false;
  }
  for (; more > 0; --more) {
    if (position == text.size()) return false;
    const auto next = static_cast<uint8_t>(text[position]);
    // The offending byte is not passed, for it may start a character: E2 41 gives U+FFFD and then
    // "A".
    if (next < low || next > high) return false;
    // E2 82 AC grows from 0x2 to 0x82 to 0x20AC, the euro sign.
    code = (code << 6) | (next & 0x3F);
    ++position;
    low = 0x80;
    high = 0xBF;
  }
  return true;
}

}  // namespace

bool IsUtf8(std::string_view bytes) {
  if (IsAscii(bytes)) return true;
  char32_t code;
  for (size_t position = 0; position < bytes.size();) {
    if (!Decode(bytes, position, code)) return false;
  }
  return true;
}

char32_t NextCodePoint(std::string_view text, size_t& position) {
  char32_t code;
  return Decode(text, position, code) ? code : kReplacement;
}

std::string RepairUtf8(std::string_view bytes) {
  std::string text;
  text.reserve(bytes.size());
  for (size_t position = 0; position < bytes.size();) {
    AppendUtf8(text, NextCodePoint(bytes, position));
  }
  return text;
}

void AppendUtf8(std::string& text, char32_t code) {
  if (code < 0x80) {
    text += static_cast<char>(code);
  } else if (code < 0x800) {
    text += static_cast<char>(0xC0 | (code >> 6));
    text += static_cast<char>(0x80 | (code & 0x3F));
  } else if (code < 0x10000) {
    text += static_cast<char>(0xE0 | (code >> 12));
    text += static_cast<char>(0x80 | ((code >> 6) & 0x3F));
    text += static_cast<char>(0x80 | (code & 0x3F));
  } else {
    text += static_cast<char>(0xF0 | (code >> 18));
    text += static_cast<char>(0x80 | ((code >> 12) & 0x3F));
    text += static_cast<char>(0x80 | ((code >> 6) & 0x3F));
    text += static_cast<char>(0x80 | (code & 0x3F));
  }
}

std::string WithoutControlCharacters(std::string_view text, std::u32string_view kept) {
  std::string harmless;
  for (size_t position = 0; position < text.size();) {
    const char32_t code = NextCodePoint(text, position);
    const bool isControl = code < U' ' || (code >= 0x7F && code < 0xA0);
    AppendUtf8(harmless, isControl && kept.find(code) == kept.npos ? U' ' : code);
  }
  return harmless;
}

size_t Utf16Length(std::string_view text) {
  size_t units = 0;
  ForEachUtf16Unit(text, [&units](char16_t) {
    ++units;
    return true;
  });
  return units;
}

std::string_view BeginningOf(std::string_view text, size_t maxUnits) {
  // No character has more UTF-16 units than bytes, so a text this short fits uncounted.
  if (text.size() <= maxUnits) return text;
  size_t end = 0;
  for (size_t units = 0; end < text.size();) {
    size_t next = end;
    units += NextCodePoint(text, next) > 0xFFFF ? 2 : 1;
    // A surrogate pair is not split: with room for two units, "a" and a character above U+FFFF
    // give only "a".
    if (units > maxUnits) break;
    end = next;
  }
  return text.substr(0, end);
}

}  // namespace vorn

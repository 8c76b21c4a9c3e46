// UTF-8 checks and conversions. Text is UTF-8 everywhere in the program; some stored formats and
// hashes count UTF-16 units.
#pragma once

#include <string>
#include <string_view>

namespace vorn {

// True for well-formed UTF-8: no overlong forms, no surrogates, nothing above U+10FFFF.
bool IsUtf8(std::string_view bytes);

// The text with U+FFFD in place of every malformed sequence.
std::string RepairUtf8(std::string_view bytes);

// The next code point of `text` at `position`, which moves behind it; U+FFFD for a malformed
// sequence, of which it passes the longest prefix that could have become a character.
char32_t NextCodePoint(std::string_view text, size_t& position);

// For what a stranger wrote, before it goes to a terminal or into a log: well-formed, and with a
// blank for each control character but those in `kept`.
std::string WithoutControlCharacters(std::string_view text, std::u32string_view kept = {});

void AppendUtf8(std::string& text, char32_t codePoint);

// Calls `use(char16_t)` for each UTF-16 unit of the text; a false result ends the walk.
template <class Use>
void ForEachUtf16Unit(std::string_view text, Use use) {
  for (size_t position = 0; position < text.size();) {
    const char32_t code = NextCodePoint(text, position);
    if (code < 0x10000) {
      if (!use(static_cast<char16_t>(code))) return;
    } else {
      if (!use(static_cast<char16_t>(0xD7C0 + (code >> 10)))) return;
      if (!use(static_cast<char16_t>(0xDC00 + (code & 0x3FF)))) return;
    }
  }
}

// How long the servers take it to be.
size_t Utf16Length(std::string_view text);

// As many whole characters from its start as have room in so many UTF-16 units.
std::string_view BeginningOf(std::string_view text, size_t maxUnits);

}  // namespace vorn

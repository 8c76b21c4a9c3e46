/*
 * Changes case one code point at a time, by plain arithmetic for ASCII and a table of ranges for
 * the rest. Small reads the table forwards and Capital backwards; a code that isn't found stays as
 * it is. EqualsIgnoreCase compares what Small makes of both texts.
 */
#include "foundation/text/letter_case.h"

#include <cstdint>

#include "foundation/text/utf8.h"

namespace vorn {
namespace {

// Capital letters beyond ASCII, each `step` behind the one before, and how far behind them their
// small ones are.
struct Capitals {
  char16_t first, last;
  int16_t toSmall;
  uint8_t step = 1;
};

// The gaps matter: 0x00D7, between the first two rows, is the multiplication sign. Where the step
// is 2, capitals and small letters take turns, so 0x0101 is 1 behind the first and no capital.
constexpr Capitals kAlphabets[] = {
    // Latin, the last one in full width
    {0x00C0, 0x00D6, 32},
    {0x00D8, 0x00DE, 32},
    {0x0100, 0x012E, 1, 2},
    {0x0132, 0x0136, 1, 2},
    {0x0139, 0x0147, 1, 2},
    {0x014A, 0x0176, 1, 2},
    {0x0178, 0x0178, -121},
    {0x0179, 0x017D, 1, 2},
    {0x01A0, 0x01A0, 1},
    {0x01AF, 0x01AF, 1},
    {0x01CD, 0x01DB, 1, 2},
    {0x01F8, 0x021E, 1, 2},
    {0x1E00, 0x1E94, 1, 2},
    {0x1EA0, 0x1EFE, 1, 2},
    {0xFF21, 0xFF3A, 32},
    // Greek
    {0x0386, 0x0386, 38},
    {0x0388, 0x038A, 37},
    {0x038C, 0x038C, 64},
    {0x038E, 0x038F, 63},
    {0x0391, 0x03A1, 32},
    {0x03A3, 0x03AB, 32},
    // Cyrillic
    {0x0400, 0x040F, 80},
    {0x0410, 0x042F, 32},
    {0x048A, 0x04BE, 1, 2},
    {0x04C1, 0x04CD, 1, 2},
    {0x04D0, 0x052E, 1, 2},
    // Armenian
    {0x0531, 0x0556, 48},
};

bool Holds(const Capitals& capitals, char32_t code) {
  return code >= capitals.first && code <= capitals.last &&
         (code - capitals.first) % capitals.step == 0;
}

char32_t Small(char32_t code) {
  if (code < 0x80) return code >= U'A' && code <= U'Z' ? code + 32 : code;
  for (const Capitals& capitals : kAlphabets) {
    if (Holds(capitals, code)) return code + capitals.toSmall;
  }
  return code;
}

char32_t Capital(char32_t code) {
  if (code < 0x80) return code >= U'a' && code <= U'z' ? code - 32 : code;
  // The table pairs Σ with σ alone; ς less 32 is 0x03A2, in the gap between two rows.
  if (code == U'ς') return U'Σ';
  if (code == U'ı') return U'I';
  for (const Capitals& capitals : kAlphabets) {
    // What the subtraction gives must itself be a capital of the row: 0x00FF less -121 is 0x0178,
    // which is one.
    if (Holds(capitals, code - capitals.toSmall)) return code - capitals.toSmall;
  }
  return code;
}

std::string Convert(std::string_view text, char32_t (*convert)(char32_t)) {
  std::string result;
  result.reserve(text.size());
  for (size_t position = 0; position < text.size();) {
    AppendUtf8(result, convert(NextCodePoint(text, position)));
  }
  return result;
}

}  // namespace

std::string ToLower(std::string_view text) {
  return Convert(text, Small);
}
std::string ToUpper(std::string_view text) {
  std::string result = Convert(text, Capital);
  constexpr std::string_view kSharpS = "ß";  // the one letter whose capitals are two
  // Convert makes one code of each, so ß is left for here. It takes two bytes in UTF-8, as "SS"
  // does.
  for (size_t at = 0; (at = result.find(kSharpS, at)) != std::string::npos; at += 2) {
    result.replace(at, kSharpS.size(), "SS");
  }
  return result;
}

bool EqualsIgnoreCase(std::string_view a, std::string_view b) {
  size_t inA = 0, inB = 0;
  while (inA < a.size() && inB < b.size()) {
    if (Small(NextCodePoint(a, inA)) != Small(NextCodePoint(b, inB))) return false;
  }
  // If one text ends first, as "ab" against "abc", they differ.
  return inA == a.size() && inB == b.size();
}

}  // namespace vorn

/*
 * Classifies characters by their Unicode properties, and builds on that the checks of typed
 * characters and the filters and checks for whole texts. Texts are UTF-8 and are walked by code
 * point, except in StringMeetsLength, which counts UTF-16 units. The validators return the typed
 * character to accept it and 0 to refuse it.
 */
#include "system/text/char_utils.h"

#include <unicode/uchar.h>

#include "foundation/text/utf8.h"

namespace vorn {
namespace {

// u_isalnum alone would also accept letters beyond 0xFFFF, which count as surrogates here.
bool IsLetterOrDigit(char32_t character) {
  return !IsCharSurrogate(character) && u_isalnum(static_cast<UChar32>(character));
}

// The Z categories hold spaces and the line and paragraph separators, but not tabs or newlines,
// which are control characters. RemoveSymbols therefore drops those two although IsCharWhitespace
// accepts them.
bool IsSeparator(char32_t character) {
  return U_GET_GC_MASK(static_cast<UChar32>(character)) & U_GC_Z_MASK;
}

// Whether a word ends at the offset, and no blank follows it yet.
bool MayTakeBlank(std::string_view text, size_t offset) {
  size_t next = 0;
  // Starting with a blank refuses one at offset 0. In "Ann Lee" offset 2 may take a blank, but 3
  // may not, as one follows, nor 4, as one stands before it.
  char32_t before = ' ';
  while (next < offset && next < text.size()) before = NextCodePoint(text, next);
  return !IsCharWhitespace(before) &&
         (next == text.size() || !IsCharWhitespace(NextCodePoint(text, next)));
}

template <class Keep>
std::string KeepCharacters(std::string_view text, Keep keep) {
  std::string kept;
  for (size_t next = 0; next < text.size();) {
    const char32_t character = NextCodePoint(text, next);
    if (keep(character)) AppendUtf8(kept, character);
  }
  return kept;
}

}  // namespace

bool IsCharSurrogate(char32_t character) {
  return character > 0xFFFF || U_IS_SURROGATE(character);
}

bool IsCharWhitespace(char32_t character) {
  return u_isUWhiteSpace(static_cast<UChar32>(character));
}

bool IsCharAlphaNumeric(char32_t character) {
  return IsLetterOrDigit(character) || IsCharWhitespace(character);
}

// Both ranges lie below 0x10000, so StringMeetsLength can pass single UTF-16 units.
bool IsCharJapanese(char32_t character) {
  return (character >= 0x3040 && character <= 0x30FF) ||
         (character >= 0x4E00 && character <= 0x9FBF);
}

bool IsWordCharacter(char32_t character) {
  const auto code = static_cast<UChar32>(character);
  return u_isalnum(code) || u_charType(code) == U_CONNECTOR_PUNCTUATION;
}

char32_t ValidateBasicInput(std::string_view, size_t, char32_t typed) {
  return IsCharSurrogate(typed) ? 0 : typed;
}

char32_t ValidateAlphaNumericInput(std::string_view, size_t, char32_t typed) {
  return IsCharAlphaNumeric(typed) ? typed : 0;
}

char32_t ValidateNameInput(std::string_view text, size_t offset, char32_t typed) {
  const bool fits = IsCharWhitespace(typed) ? MayTakeBlank(text, offset) : IsLetterOrDigit(typed);
  return fits ? typed : 0;
}

bool IsValidNameInput(std::string_view text) {
  // False at first, which refuses a leading blank, and again after each blank: "Ann Lee" passes,
  // while a second blank after "Ann" fails.
  bool blankAllowed = false;
  for (size_t next = 0; next < text.size();) {
    const char32_t character = NextCodePoint(text, next);
    const bool isBlank = IsCharWhitespace(character);
    // Tabs are caught here too, being both white space and control characters.
    const bool isLineBreak = isBlank && u_iscntrl(static_cast<UChar32>(character));
    if (isLineBreak || (isBlank ? !blankAllowed : !IsLetterOrDigit(character))) return false;
    blankAllowed = !isBlank;
  }
  return true;
}

std::string RemoveUtf16(std::string_view text) {
  return KeepCharacters(text, [](char32_t character) { return !IsCharSurrogate(character); });
}

std::string RemoveSymbols(std::string_view text) {
  return KeepCharacters(text, [](char32_t character) {
    return IsLetterOrDigit(character) || IsSeparator(character);
  });
}

// With the default values one kana counts 3 and is enough, while "ab" counts 2 and is too short.
// An emoji is two units that aren't Japanese, so it counts 2 as well.
bool StringMeetsLength(std::string_view text, int32_t minLength, int32_t japaneseVal) {
  int64_t length = 0;
  ForEachUtf16Unit(text, [&](char16_t unit) {
    length += IsCharJapanese(unit) ? japaneseVal : 1;
    return true;
  });
  return length >= minLength;
}

}  // namespace vorn

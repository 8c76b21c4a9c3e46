// Which characters may stand in what the player types. The servers count and judge UTF-16 units, so
// a character beyond the Basic Multilingual Plane, such as an emoji, is two, and neither is a
// letter.
#pragma once

#include <cstddef>
#include <cstdint>
#include <string>
#include <string_view>

namespace vorn {

// ---- Classes, by Unicode ----
bool IsCharSurrogate(char32_t character);  // it is one, or is written with two
bool IsCharWhitespace(char32_t character);
bool IsCharAlphaNumeric(char32_t character);  // a letter, a digit or white space
bool IsCharJapanese(char32_t character);      // kana, or a common ideograph
// A letter or a digit of any plane, or a connector such as the underscore.
bool IsWordCharacter(char32_t character);

// ---- For TextInput::SetValidator ----
// They give the character that is about to be put at that offset of the text [bytes], or 0 for
// none.

// For messages: anything but surrogates.
char32_t ValidateBasicInput(std::string_view text, size_t offset, char32_t typed);
// Letters, digits and white space.
char32_t ValidateAlphaNumericInput(std::string_view text, size_t offset, char32_t typed);
// The same, but no blank at the start or beside another.
char32_t ValidateNameInput(std::string_view text, size_t offset, char32_t typed);

// ---- Whole texts ----
// Whether it could have been typed as a name. It may be empty, or end in a blank.
bool IsValidNameInput(std::string_view text);

// Nobody needs the next three yet but their tests.
std::string RemoveUtf16(std::string_view text);    // without surrogates
std::string RemoveSymbols(std::string_view text);  // only its letters, digits and separators

// One Japanese character says as much as `japaneseVal` others.
bool StringMeetsLength(std::string_view text, int32_t minLength = 3, int32_t japaneseVal = 3);

}  // namespace vorn

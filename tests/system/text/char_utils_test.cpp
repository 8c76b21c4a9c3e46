/*
 * Checks the rules for typed text: which characters a message, an alphanumeric field or a name
 * accepts, and how texts are cleaned and measured. The validating functions give back the typed
 * character, or 0 to refuse it.
 */
#include "system/text/char_utils.h"

#include <gtest/gtest.h>

#include "system/text/character_ranges.h"

namespace vorn {
namespace {

TEST(CharUtils, ANameIsWordsOfLettersAndDigits) {
  for (const char* name : {"", "Iron Fang7", "Zoë ", "さくら٣"}) {
    EXPECT_TRUE(IsValidNameInput(name)) << name;
  }
  // The last is a letter, but one of two units.
  for (const char* name :
       {" Zoë", "a  b", "a \u00A0b", "a\nb", "Zoë!", "x²", "a\xFF", "a🤖", "𝒜"}) {
    EXPECT_FALSE(IsValidNameInput(name)) << name;
  }
}

TEST(CharUtils, ABlankIsTypedIntoANameOnlyWhereItStandsAlone) {
  const std::string_view text = "äb cd";  // of six bytes
  // The ä takes bytes 0 and 1, the blank is byte 3. Offsets 2, 5 and 6 have no blank beside them;
  // 0 would start the name with one, and 3 and 4 would double the one there.
  for (const size_t offset : {2, 5, 6})
    EXPECT_EQ(ValidateNameInput(text, offset, ' '), U' ') << offset;
  for (const size_t offset : {0, 3, 4})
    EXPECT_EQ(ValidateNameInput(text, offset, ' '), 0u) << offset;
}

TEST(CharUtils, EachKindOfFieldTakesItsCharacters) {
  const struct {
    char32_t typed;
    bool inMessage, inAlphaNumeric, inName;
  } cases[] = {{U'é', true, true, true},
               {U' ', true, true, false},
               {U'!', true, false, false},
               {U'🤖', false, false, false}};
  for (const auto& [typed, inMessage, inAlphaNumeric, inName] : cases) {
    EXPECT_EQ(ValidateBasicInput("", 0, typed), inMessage ? typed : 0);
    EXPECT_EQ(ValidateAlphaNumericInput("", 0, typed), inAlphaNumeric ? typed : 0);
    EXPECT_EQ(ValidateNameInput("", 0, typed), inName ? typed : 0);
  }
}

TEST(CharUtils, CleansAndWeighsTexts) {
  EXPECT_EQ(RemoveUtf16("ä🤖!"), "ä!");
  EXPECT_EQ(RemoveSymbols("a-ö\t c🤖"), "aö c");
  // A kana or a Chinese character is enough by itself, a Hangul syllable isn't. In UTF-8 they have
  // three bytes alike, so bytes aren't what is measured.
  for (const char* text : {"abc", "あ", "字", "a🤖"})
    EXPECT_TRUE(StringMeetsLength(text)) << text;
  for (const char* text : {"äö", "한"}) EXPECT_FALSE(StringMeetsLength(text)) << text;
}

TEST(CharacterRanges, AreTheBlocksOfUnicode7) {
  const std::pair<char16_t, const char*> cases[] = {
      {0x7F, "Basic Latin"}, {0x80, "Latin-1 Supplement"}, {0x3042, "Hiragana"},
      {0xFFFF, "Specials"},  {0xD83E, "High Surrogates"},  {0x0870, ""}};
  // A lone surrogate has a block too. 0x0870 lies in none that Unicode 7 knows, so its name is
  // empty.
  for (const auto& [unit, name] : cases) EXPECT_EQ(GetCharacterRangeName(unit), name);
}

}  // namespace
}  // namespace vorn

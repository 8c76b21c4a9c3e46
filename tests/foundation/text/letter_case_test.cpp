/*
 * Checks changes of letter case in UTF-8 text, and comparison that ignores case, for Latin, Greek,
 * Cyrillic and Armenian letters. Signs and scripts without case pass unchanged.
 */
#include "foundation/text/letter_case.h"

#include <gtest/gtest.h>

namespace vorn {
namespace {

TEST(LetterCase, KnowsTheAlphabetsThatHaveIt) {
  constexpr std::pair<const char*, const char*> kPairs[] = {
      {"ABCXYZ 012 [@`{", "abcxyz 012 [@`{"}, {"ÀÖØÞ × ĀĶĹŇŊŶŸŹŽ", "àöøþ × āķĺňŋŷÿźž"},
      {"ȘȚ ƠƯ ẠỸ Ｚ", "șț ơư ạỹ ｚ"},         {"ΆΈΌΏ ΑΡΣΫ", "άέόώ αρσϋ"},
      {"ЀЏ АЯ ҒӁӘ ԱՖ", "ѐџ ая ғӂә աֆ"},       {"日本語", "日本語"},
  };
  for (const auto& [upper, lower] : kPairs) {
    EXPECT_EQ(ToLower(upper), lower);
    EXPECT_EQ(ToUpper(lower), upper);
    EXPECT_EQ(ToLower(lower), lower);
    EXPECT_EQ(ToUpper(upper), upper);
    EXPECT_TRUE(EqualsIgnoreCase(upper, lower));
  }
  // These cannot be undone and so are no pairs: ς and σ both become Σ, and ß becomes two letters.
  EXPECT_EQ(ToUpper("λόγος"), "ΛΌΓΟΣ");
  EXPECT_EQ(ToUpper("Außenposten, groß"), "AUSSENPOSTEN, GROSS");
  EXPECT_EQ(ToLower("Groß"), "groß");
  EXPECT_FALSE(EqualsIgnoreCase("ab", "abc"));
  EXPECT_FALSE(EqualsIgnoreCase("ab", "ac"));
}

}  // namespace
}  // namespace vorn

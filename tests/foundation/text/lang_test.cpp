/*
 * Checks that marks in square brackets are replaced by name, and that without a translator the
 * fallback text is served, with its marks replaced too.
 */
#include "foundation/text/lang.h"

#include <gtest/gtest.h>

namespace vorn {
namespace {

TEST(Lang, ReplacesMarksInTheOrderGiven) {
  struct Case {
    const char* text;
    std::vector<Replacement> replacements;
    const char* result;
  };
  // Each replacement goes over the whole text before the next one. So [a] turns into [b] and then
  // into 2, but stays [b] if b had its turn first.
  const Case cases[] = {
      {"[a] and [b] and [a]", {{"a", "1"}, {"b", "2"}}, "1 and 2 and 1"},
      {"[a]", {{"a", "[b]"}, {"b", "2"}}, "2"},
      {"[a]", {{"b", "2"}, {"a", "[b]"}}, "[b]"},
      {"[a]", {{"a", "[a]"}}, "[a]"},
      {"[[a]] [A] [ab] [a", {{"a", ""}}, "[] [A] [ab] [a"},
  };
  for (const Case& c : cases) {
    EXPECT_EQ(Lang::ReplaceString(c.text, c.replacements), c.result) << c.text;
  }
}

TEST(Lang, ServesFallbacksWithoutATranslator) {
  EXPECT_EQ(Lang::Tran("key", {{"n", "5"}}, "[n] left"), "5 left");
  EXPECT_EQ(Lang::Tran("key", "[n] left"), "[n] left");
  EXPECT_EQ(Lang::Tran("key"), "");
  EXPECT_FALSE(Lang::HasTran("key"));
}

}  // namespace
}  // namespace vorn

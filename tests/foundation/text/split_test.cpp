/*
 * Checks trimming, which knows white space beyond ASCII such as U+3000 and U+00A0, and cutting at
 * commas, which trims each part and keeps empty ones.
 */
#include "foundation/text/split.h"

#include <gtest/gtest.h>

namespace vorn {
namespace {

TEST(Split, TrimsWhiteSpaceOfAnyScript) {
  EXPECT_EQ(Trim(" \t a b\u3000\n"), "a b");
  EXPECT_EQ(Trim("\u00A0é "), "é");
  EXPECT_EQ(Trim("  "), "");
  EXPECT_EQ(Trim(""), "");
}

TEST(Split, CutsAtCommas) {
  using Parts = std::vector<std::string>;
  EXPECT_EQ(SplitByComma(" a , b,,c "), (Parts{"a", "b", "", "c"}));
  EXPECT_EQ(SplitByComma("a,"), (Parts{"a", ""}));
  // White space alone is one empty part, while an empty text has no parts.
  EXPECT_EQ(SplitByComma(" "), (Parts{""}));
  EXPECT_EQ(SplitByComma(""), Parts());
}

}  // namespace
}  // namespace vorn

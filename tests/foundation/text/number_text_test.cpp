/*
 * Pins how numbers are written for the player: grouped whole numbers, fractions, ordinals and
 * percentages. The separators and the minus sign come from a format that all callers share unless
 * they pass their own.
 */
#include "foundation/text/number_text.h"

#include <gtest/gtest.h>

#include <limits>

namespace vorn {
namespace {

TEST(NumberText, GroupsWholeNumbers) {
  EXPECT_EQ(AddCommasToNumber(1234567), "1,234,567");
  EXPECT_EQ(AddCommasToNumber(-1234), "-1,234");
  EXPECT_EQ(AddCommasToNumber(-123), "-123");
  EXPECT_EQ(AddCommasToNumber(uint8_t{0}), "0");
  // The size of this number is one more than the largest int64_t, so simply negating it would
  // overflow.
  EXPECT_EQ(AddCommasToNumber(std::numeric_limits<int64_t>::min()), "-9,223,372,036,854,775,808");
}

TEST(NumberText, WritesFractionsOnlyWhereTheyAreWorthIt) {
  struct Case {
    float number;
    int numDecimals;
    const char* text;
  };
  // A result without a fraction is grouped, one with a fraction is not: 1234.5 gives 1,235 with no
  // decimals and 1234.5 with one. Below 1 a single decimal is written whatever number is asked
  // for, but 0.005 is close enough to zero to count as whole.
  const Case cases[] = {
      {0.5f, 0, "0.5"},
      {-0.5f, 2, "-0.5"},
      {0.005f, 0, "0"},
      {0.99f, 0, "1.0"},
      {0.01f, 2, "0.0"},
      {-0.01f, 2, "0.0"},
      {1234.5f, 1, "1234.5"},
      {1234.5f, 0, "1,235"},
      {1234.02f, 1, "1,234"},
      {1.5f, 2, "1.50"},
      {-2.5f, 1, "-3"},
      {-0.4f, 0, "-0.4"},
      {0.35f, 0, "0.4"},  // is 0.34999999 and means 0.35
      {1.005f, 2, "1"},
      {1.115f, 2, "1.12"},
      {123456.25f, 1, "123456.3"},
      {1234566.5f, 0, "1,234,567"},
      {16777216, 0, "16,777,216"},
      {1e20f, 0, "100,000,002,004,087,734,272"},
  };
  for (const Case& c : cases) EXPECT_EQ(AddCommasToFloat(c.number, c.numDecimals), c.text);
}

TEST(NumberText, UsesTheSeparatorsOfThePlayer) {
  // The format outlives this test, so it is put back at the end. A failed EXPECT does not leave
  // the function and cannot skip that.
  const NumberFormat before = PlayerNumberFormat();
  SetPlayerNumberFormat({".", ",", "\u2212"});
  EXPECT_EQ(AddCommasToNumber(-1234567), "\u22121.234.567");
  EXPECT_EQ(AddCommasToFloat(1234.5f, 2), "1234,50");
  EXPECT_EQ(FormatGrouped(-1234.5f, 2), "\u22121.234,50");
  EXPECT_EQ(FormatGrouped(-1234.5f, 2, NumberFormat()), "-1,234.50");
  EXPECT_EQ(Percent(-0.5f, "###"), "\u221250");
  SetPlayerNumberFormat(before);
}

TEST(NumberText, AddsOrdinals) {
  // 11, 12, 13 and 111 take "th" in spite of their last digit.
  constexpr std::pair<int32_t, const char*> kOrdinals[] = {
      {1, "1st"},   {2, "2nd"},   {3, "3rd"},     {4, "4th"}, {11, "11th"}, {12, "12th"},
      {13, "13th"}, {21, "21st"}, {111, "111th"}, {0, "0th"}, {-1, "-1th"}, {1002, "1,002nd"},
  };
  for (const auto& [number, text] : kOrdinals) EXPECT_EQ(AddOrdinalLoc(number), text);
}

TEST(NumberText, WritesPercentages) {
  // 12.5 goes to the even 12 here, not away from zero.
  EXPECT_EQ(Percent(0.125f, "0"), "12");
  EXPECT_EQ(Percent(0.135f, "0"), "14");
  EXPECT_EQ(Percent(-0.125f, "###"), "-12");
  // The pattern sets the least number of digits: "###" writes nothing for zero, "0" writes one
  // digit and "#00" two.
  EXPECT_EQ(Percent(0, "###"), "");
  EXPECT_EQ(Percent(0, "0"), "0");
  EXPECT_EQ(Percent(0.05f, "#00"), "05");
}

}  // namespace
}  // namespace vorn

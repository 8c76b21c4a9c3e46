/*
 * Checks how CharArray turns numbers into text and how it owns that text. Write groups digits with
 * commas, while WriteRaw leaves them plain and can pad with zeroes. Both return the array, so
 * calls can be chained.
 */
#include "foundation/logging/char_array.h"

#include <gtest/gtest.h>

#include <limits>

namespace vorn {
namespace {

TEST(CharArray, WritesWholeNumbers) {
  const auto grouped = [](auto number) { return CharArray().Write(number).ToString(); };
  EXPECT_EQ(grouped(0u), "0");
  EXPECT_EQ(grouped(999), "999");
  EXPECT_EQ(grouped(1000u), "1,000");
  EXPECT_EQ(grouped(1234567), "1,234,567");
  // The smallest values have no positive counterpart in their own type, so simply negating them
  // would overflow.
  EXPECT_EQ(grouped(std::numeric_limits<int32_t>::min()), "-2,147,483,648");
  EXPECT_EQ(grouped(std::numeric_limits<int64_t>::min()), "-9,223,372,036,854,775,808");
  // An int8_t is a character type to C++, but is written as a number.
  EXPECT_EQ(grouped(int8_t{-65}), "-65");

  const auto raw = [](auto number, int zeroes) {
    return CharArray().WriteRaw(number, zeroes).ToString();
  };
  EXPECT_EQ(raw(0u, 0), "0");
  EXPECT_EQ(raw(5, 3), "005");
  // The padding counts digits only, so the sign comes on top of the three.
  EXPECT_EQ(raw(-5, 3), "-005");
  EXPECT_EQ(raw(1234, 2), "1234");
}

TEST(CharArray, WritesFloats) {
  struct Case {
    float number;
    // Up to max places are written, and trailing zeroes are dropped down to min: 2 with 2 and 2
    // gives 2.00, but 3 with 2 and 0 gives 3.
    int max, min;
    const char* text;
  };
  // 0.125 and 0.375 are exact in binary, so at two places they are true ties.
  const Case cases[] = {
      {1234.5f, 2, 0, "1,234.5"},
      {-0.25f, 2, 0, "-0.25"},
      {2, 2, 2, "2.00"},
      {3, 2, 0, "3"},
      {1, 2, 1, "1.0"},
      {0.125f, 2, 0, "0.12"},  // half to even
      {0.375f, 2, 0, "0.38"},
      {1.5f, 0, 0, "1"},  // no places: cut off
      {0.05f, 2, 0, "0.05"},
      // A fraction that rounds to a whole or to nothing.
      {0.999f, 2, 0, "1"},
      {999.999f, 2, 1, "1,000.0"},
      {3.002f, 2, 0, "3"},
      // About eight significant places, separators included.
      {1.2345678f, 7, 0, "1.2345678"},
      {12345.678f, 7, 0, "12,345.68"},
      {1234567.75f, 2, 0, "1,234,568"},
      // Beyond 32 bits, and no numbers.
      {1e10f, 2, 0, "10,000,000,000"},
      {1e30f, 2, 0, "1e+30"},
      {-std::numeric_limits<float>::infinity(), 2, 0, "-inf"},
      {std::numeric_limits<float>::quiet_NaN(), 2, 0, "nan"},
  };
  for (const Case& c : cases) {
    EXPECT_EQ(CharArray().Write(c.number, c.max, c.min).ToString(), c.text) << c.number;
  }
  EXPECT_EQ(CharArray().WriteVector(3.5f, 0, -12.25f).View(), "[3.5,0,-12.25] ");
}

TEST(CharArray, GrowsAndCopies) {
  CharArray text;
  std::string expected;
  // The numbers and spaces come to 3,890 characters, appended in small pieces.
  for (int i = 0; i < 1000; ++i) {
    text.WriteRaw(i).Write(' ');
    expected += std::to_string(i) + ' ';
  }
  EXPECT_EQ(text.View(), expected);

  CharArray copy;
  copy.Write("old");
  copy = text;
  // Clearing the source shows that the copy has text of its own.
  text.Clear();
  EXPECT_EQ(copy.View(), expected);
  copy = CharArray().Write("short");
  // A null text adds nothing here.
  copy.Write(static_cast<const char*>(nullptr)).Write(" again");
  EXPECT_EQ(copy.View(), "short again");
}

}  // namespace
}  // namespace vorn

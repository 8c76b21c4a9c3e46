/*
 * Checks that colours are read from hexadecimal text, with alpha first if there are eight digits,
 * and written back without it. For bad text ParseColorText gives nullopt and GetColorFromHexString
 * the default colour.
 */
#include "foundation/text/color_text.h"

#include <gtest/gtest.h>

namespace vorn {
namespace {

TEST(ColorText, ReadsSixAndEightDigits) {
  EXPECT_EQ(GetColorFromHexString("FF0000"), (Color{1, 0, 0, 1}));
  EXPECT_EQ(GetColorFromHexString(" 80ff0000 "), (Color{1, 0, 0, 128.0f / 255}));
  // Short text is read as a number, 0x000FFF: no red, 0x0F green and 0xFF blue.
  EXPECT_EQ(GetColorFromHexString("FFF"), (Color{0, 15.0f / 255, 1, 1}));
  EXPECT_EQ(ParseColorText("  "), Color());
  for (const char* bad : {"#FF0000", "0xFF", "red", "-1", "1FFFFFFFF", "FF 00"}) {
    EXPECT_EQ(ParseColorText(bad), std::nullopt) << bad;
    EXPECT_EQ(GetColorFromHexString(bad), Color()) << bad;
  }
}

TEST(ColorText, WritesWhatItReads) {
  for (const char* text : {"000000", "0A80FF", "FFFFFF"}) {
    EXPECT_EQ(GetHexFromColor(GetColorFromHexString(text)), text);
  }
  // Channels are limited to 0 to 1, and 0.5 * 255 = 127.5 is cut to 127, which is 7F.
  EXPECT_EQ(GetHexFromColor({2, -1, 0.5f, 1}), "FF007F");
}

}  // namespace
}  // namespace vorn

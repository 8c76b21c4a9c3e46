/*
 * Checks the parser that turns tags in brackets into a style for each character, and the helpers
 * that take tags out of a text. Brackets that form no known tag are printed as they stand.
 */
#include "foundation/text/markup.h"

#include <gtest/gtest.h>

#include "foundation/text/color_text.h"
#include "foundation/text/utf8.h"

namespace vorn {
namespace {

TEST(Markup, TagsVanishAndOtherBracketsPrint) {
  const std::pair<std::string, std::string> cases[] = {
      {"[ff0000]a[-]b[-][-]", "ab"},
      {"[b][i]a[/b][url=x y]b[/url][sub]2", "ab2"},
      {"[Level] [12345] [-12345] [gg0000] [] [/] [b",
       "[Level] [12345] [-12345] [gg0000] [] [/] [b"},
      {"[[b]]", "[]"}};
  for (const auto& [written, printed] : cases) {
    std::string parsed;
    for (const auto& character : ParseMarkup(written).characters)
      AppendUtf8(parsed, character.code);
    EXPECT_EQ(parsed, printed);
    EXPECT_EQ(StripMarkup(written), printed);
  }
  // Taking out [b] joins the rest to [ff0000], a tag that was not there before and has to vanish
  // as well.
  EXPECT_EQ(StripMarkup("[ff[b]0000]name"), "name") << "a player must not smuggle a tag through";
  EXPECT_EQ(AsQuoted("[b]n[/b]a\nme"), "na me");
  EXPECT_EQ(ParseMarkup("[b]a", false).characters.size(), 4u);
}

TEST(Markup, ColoursNest) {
  // A colour holds until [-] brings back the one before it, so d is red again and e has none. The
  // hexadecimal text leaves out alpha, hence the separate check: 0x80 is 128 / 255, about 0.502.
  const StyledText text = ParseMarkup("a[FF0000]b[00ff0080]c[-]d[-]e");
  std::string colours;
  for (size_t i = 0; i < text.characters.size(); ++i) {
    colours += text.StyleAt(i).color ? GetHexFromColor(*text.StyleAt(i).color) + " " : "- ";
  }
  EXPECT_EQ(colours, "- FF0000 00FF00 FF0000 - ");
  EXPECT_NEAR(text.StyleAt(2).color->a, 0.5, 0.01);
}

}  // namespace
}  // namespace vorn

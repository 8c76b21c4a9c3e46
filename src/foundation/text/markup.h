// The tags that a label's text may hold:
//
//   [RRGGBB] [RRGGBBAA] … [-]    a colour, and back to the one before
//   [b] [i] [u] [s] [sub] [sup]  bold, slanted, underlined, struck, low, high; each until its [/…]
//   [url=target] … [/url]        a link
//
// They may be nested or left open. Any other bracket prints as it was typed.
#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "foundation/math/color.h"

namespace vorn {

struct CharacterStyle {
  static constexpr int32_t kNoLink = -1;

  std::optional<Color> color;  // instead of the label's
  bool bold = false, slanted = false, underlined = false, struck = false;
  bool low = false, high = false;
  int32_t link = kNoLink;
};

struct StyledText {
  struct Character {
    char32_t code;
    uint32_t offset;  // [bytes] in the text as it was written
    uint32_t style;
  };
  const CharacterStyle& StyleAt(size_t index) const { return styles[characters[index].style]; }

  std::vector<Character> characters;
  std::vector<CharacterStyle> styles{1};
  std::vector<std::string> links;
  size_t writtenSize = 0;  // [bytes]
};

// Any bytes will do. With `obeyTags` off, all print as typed.
StyledText ParseMarkup(std::string_view text, bool obeyTags = true);

// What is left has no tags, also none that the taking out of others has formed.
std::string StripMarkup(std::string_view text);

// What a stranger wrote, to be part of what the game says: without tags, and on one line.
std::string AsQuoted(std::string_view text);

}  // namespace vorn

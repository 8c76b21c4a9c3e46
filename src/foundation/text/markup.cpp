/*
 * Splits a label's text into characters and styles, or takes its tags out; TagAtStart decides for
 * both what counts as a tag. ParseMarkup hands each tag to Obey, which appends a style, and each
 * character keeps the index of the newest one. The stack of open colours lasts only for the call.
 */
#include "foundation/text/markup.h"

#include <array>
#include <charconv>
#include <utility>

#include "foundation/text/utf8.h"

namespace vorn {
namespace {

constexpr size_t kLongestTag = 1024;  // [bytes]

std::optional<Color> ColorOfTag(std::string_view tag) {
  uint32_t bits = 0;
  if (tag.size() != 6 && tag.size() != 8) return std::nullopt;
  const char* end = tag.data() + tag.size();
  // Eight digits fill 32 bits at most, so nothing can overflow and reaching the end is enough.
  if (std::from_chars(tag.data(), end, bits, 16).ptr != end) return std::nullopt;
  // The alpha comes last here, unlike in color_text.h: FF0000 becomes FF0000FF.
  if (tag.size() == 6) bits = bits << 8 | 0xff;
  const auto part = [bits](int shift) { return (bits >> shift & 0xff) / 255.0f; };
  return Color{part(24), part(16), part(8), part(0)};
}

bool CharacterStyle::*SwitchOfTag(std::string_view tag) {
  using Style = CharacterStyle;
  static constexpr std::array<std::pair<std::string_view, bool Style::*>, 6> kSwitches{
      {{"b", &Style::bold},
       {"i", &Style::slanted},
       {"u", &Style::underlined},
       {"s", &Style::struck},
       {"sub", &Style::low},
       {"sup", &Style::high}}};
  if (tag.starts_with('/')) tag.remove_prefix(1);
  for (const auto& [name, member] : kSwitches) {
    if (name == tag) return member;
  }
  return nullptr;
}

bool IsTag(std::string_view tag) {
  return tag == "-" || tag == "/url" || tag.starts_with("url=") || SwitchOfTag(tag) ||
         ColorOfTag(tag);
}

// What is between the brackets of the tag that the text begins with.
std::optional<std::string_view> TagAtStart(std::string_view text) {
  if (!text.starts_with('[')) return std::nullopt;
  // Another opening bracket before the closing one makes this one plain text: in "[a[b]" only
  // "[b]" is a tag.
  const size_t close = text.substr(0, kLongestTag).find_first_of("[]", 1);
  if (close == text.npos || text[close] == '[') return std::nullopt;
  const std::string_view tag = text.substr(1, close - 1);
  return IsTag(tag) ? std::optional(tag) : std::nullopt;
}

void Obey(std::string_view tag, StyledText& text, std::vector<Color>& colors) {
  CharacterStyle style = text.styles.back();
  if (const auto color = ColorOfTag(tag)) {
    colors.push_back(*color);
  } else if (const auto member = SwitchOfTag(tag)) {
    style.*member = !tag.starts_with('/');
  } else if (tag == "/url") {
    style.link = CharacterStyle::kNoLink;
  } else if (tag != "-") {
    // IsTag has let nothing else through, so this is "url=". The index is taken before the link is
    // added.
    style.link = static_cast<int32_t>(text.links.size());
    text.links.emplace_back(tag.substr(tag.find('=') + 1));
  } else if (!colors.empty()) {
    colors.pop_back();
  }
  // In "[FF0000]a[00FF00]b[-]c" the letters are red, green and red again; with no colour left, the
  // label's own applies.
  style.color = colors.empty() ? std::nullopt : std::optional(colors.back());
  text.styles.push_back(style);
}

}  // namespace

StyledText ParseMarkup(std::string_view text, bool obeyTags) {
  StyledText styled{.writtenSize = text.size()};
  styled.characters.reserve(text.size());
  std::vector<Color> colors;
  for (size_t position = 0; position < text.size();) {
    if (const auto tag = obeyTags ? TagAtStart(text.substr(position)) : std::nullopt) {
      Obey(*tag, styled, colors);
      position += tag->size() + 2;
    } else {
      // Kept first, since NextCodePoint moves `position` on.
      const auto offset = static_cast<uint32_t>(position);
      styled.characters.push_back(
          {NextCodePoint(text, position), offset, static_cast<uint32_t>(styled.styles.size() - 1)});
    }
  }
  return styled;
}

std::string StripMarkup(std::string_view text) {
  std::string plain;
  for (const char byte : text) {
    plain += byte;
    if (byte != ']') continue;
    std::string_view tail = plain;
    if (tail.size() > kLongestTag) tail.remove_prefix(tail.size() - kLongestTag);
    // Looks back from each closing bracket, since a cut may form a new tag: "[[b]b]" shrinks to
    // "[", which then makes "[b]" with the rest and goes too.
    const size_t open = tail.rfind('[');
    if (open == tail.npos) continue;
    if (const auto tag = TagAtStart(tail.substr(open)))
      plain.resize(plain.size() - tag->size() - 2);
  }
  return plain;
}

std::string AsQuoted(std::string_view text) {
  // Tags go last, so that none is left whatever the first step has changed between brackets.
  return StripMarkup(WithoutControlCharacters(text));
}

}  // namespace vorn

/*
 * Turns the text of a setting into a typed value through overloads of ParseSetting, which share a
 * few helpers. Words cuts a text at its blanks, ParseNumber demands that a number fill its text,
 * and IsNo throws the Mistake that tells what was expected. Vectors, rectangles and the keys of a
 * curve go through Numbers, and a rotation is read as a Vector3 of angles first. Colour and layer
 * names are looked up in the theme, so those two overloads depend on more than their text.
 */
#include "engine/templates/setting_text.h"

#include <fmt/format.h>

#include <algorithm>
#include <array>
#include <charconv>
#include <cmath>
#include <functional>

#include "engine/assets/assets.h"
#include "engine/scene/scene.h"
#include "engine/templates/element.h"
#include "engine/templates/theme.h"
#include "foundation/text/split.h"

namespace vorn {
namespace {

// Being noreturn, it lets ParseEnumName end in a call of it without returning a value.
[[noreturn]] void IsNo(std::string_view text, std::string_view what) {
  throw Mistake(fmt::format("\"{}\" is not {}", text, what));
}

template <class Number>
bool ParseNumber(std::string_view text, Number& number, auto... base) {
  // from_chars stops at the first character that it can't use and still reports success, so "12px"
  // is only refused by comparing `end` with the end of the text. It skips no blanks either, which
  // is why callers trim.
  const auto [end, error] =
      std::from_chars(text.data(), text.data() + text.size(), number, base...);
  return error == std::errc() && end == text.data() + text.size();
}

template <size_t count>
std::array<float, count> Numbers(std::string_view text) {
  const auto words = Words(text);
  if (words.size() != count && words.size() != 1) IsNo(text, fmt::format("{} numbers", count));
  std::array<float, count> numbers;
  // With a single word the index is always 0, so "2" read as three numbers gives 2, 2, 2.
  for (size_t i = 0; i < count; ++i) numbers[i] = Parsed<float>(words[i % words.size()]);
  return numbers;
}

Color HexColor(std::string_view text) {
  uint32_t bits = 0;
  if ((text.size() != 7 && text.size() != 9) || !ParseNumber(text.substr(1), bits, 16)) {
    IsNo(text, "a colour");
  }
  // Six digits move up one byte to make room for a full alpha: "#ffc53d" becomes 0xffc53dff. Red
  // is then at bit 24 in both forms.
  if (text.size() == 7) bits = bits << 8 | 0xff;
  const auto part = [bits](int shift) { return static_cast<float>(bits >> shift & 0xff) / 255; };
  return {part(24), part(16), part(8), part(0)};
}

}  // namespace

std::vector<std::string_view> Words(std::string_view text) {
  constexpr std::string_view kBlanks = " \t\r\n";
  std::vector<std::string_view> words;
  // The words are views into `text`, which must outlive them. After the last word `end` is npos:
  // substr clamps the length, and the next search finds nothing and ends the loop.
  for (size_t start = text.find_first_not_of(kBlanks); start != text.npos;) {
    const size_t end = text.find_first_of(kBlanks, start);
    words.push_back(text.substr(start, end - start));
    start = text.find_first_not_of(kBlanks, end);
  }
  return words;
}

void ParseSetting(std::string_view text, bool& value) {
  value = ParseEnumName(text, "false true") != 0;
}

void ParseSetting(std::string_view text, int32_t& value) {
  if (!ParseNumber(Trim(text), value)) IsNo(text, "a whole number");
}

void ParseSetting(std::string_view text, float& value) {
  // from_chars also accepts "inf" and "nan", hence the second test.
  if (!ParseNumber(Trim(text), value) || !std::isfinite(value)) IsNo(text, "a number");
}

void ParseSetting(std::string_view text, std::string& value) {
  value = text;
}

void ParseSetting(std::string_view text, Vector2& value) {
  const auto [x, y] = Numbers<2>(text);
  value = {x, y};
}

void ParseSetting(std::string_view text, Vector3& value) {
  const auto [x, y, z] = Numbers<3>(text);
  value = {x, y, z};
}

void ParseSetting(std::string_view text, Vector4& value) {
  const auto [x, y, z, w] = Numbers<4>(text);
  value = {x, y, z, w};
}

void ParseSetting(std::string_view text, Quaternion& value) {
  value = Euler(Parsed<Vector3>(text));
}

void ParseSetting(std::string_view text, Rect& value) {
  const auto [x, y, width, height] = Numbers<4>(text);
  value = {x, y, width, height};
}

void ParseSetting(std::string_view text, Color& value) {
  const auto words = Words(text);
  if (words.empty() || words.size() > 2 || (words.size() == 2 && !words[1].ends_with('%'))) {
    IsNo(text, "a colour");
  }
  value = words[0].starts_with('#') ? HexColor(words[0])
                                    : Service<Assets>().GetTheme().ColorNamed(words[0]);
  // The percentage scales the alpha that the colour already has: "#ffc53d80 50%" ends at about
  // 0.25.
  if (words.size() == 2) value.a *= Parsed<float>(words[1].substr(0, words[1].size() - 1)) / 100;
}

void ParseSetting(std::string_view text, LayerMask& value) {
  const Theme& theme = Service<Assets>().GetTheme();
  // The words apply from left to right, so "all -ui" lacks ui, while "-ui all" has it. "none" adds
  // nothing but doesn't clear what came before.
  value.bits = 0;
  for (const std::string_view word : Words(text)) {
    if (word == "all") {
      value = {};
    } else if (word.starts_with('-')) {
      value.bits &= ~LayerMask::Only(theme.LayerNamed(word.substr(1))).bits;
    } else if (word != "none") {
      value.bits |= LayerMask::Only(theme.LayerNamed(word)).bits;
    }
  }
}

void ParseSetting(std::string_view text, Curve& value) {
  if (Words(text).size() == 1) {
    value = Curve::Constant(Parsed<float>(text));
    return;
  }
  const bool smooth = TakeWord(text, "smooth");
  std::vector<Curve::Key> keys;
  for (const std::string& key : SplitByComma(text)) {
    // Numbers<2> would take a lone "3" as time 3 and value 3, so the count is checked first.
    if (Words(key).size() != 2) IsNo(key, "a time and a value");
    const auto [time, level] = Numbers<2>(key);
    keys.push_back({time, level});
  }
  value = CurveThrough(std::move(keys), smooth);
}

Curve CurveThrough(std::vector<Curve::Key> keys, bool smooth) {
  // Looks for a key whose time is equal to or past that of the next one, so two keys at 0.2 are
  // refused as well.
  if (std::ranges::adjacent_find(keys, std::greater_equal(), &Curve::Key::time) != keys.end()) {
    throw Mistake("the times of the keys must grow");
  }
  Curve curve(std::move(keys));
  for (size_t key = 0; key < curve.Keys().size(); ++key) {
    smooth ? curve.Smooth(key) : curve.Straighten(key);
  }
  return curve;
}

bool TakeWord(std::string_view& text, std::string_view word) {
  // The caller's text is trimmed even if the word isn't there.
  text = Trim(text);
  if (!text.starts_with(word)) return false;
  text.remove_prefix(word.size());
  return true;
}

int32_t ParseEnumName(std::string_view text, std::string_view names) {
  int32_t number = 0;
  for (const std::string_view entry : Words(names)) {
    const size_t equals = entry.find('=');
    // A "=" resets the count for this entry and those after it: in "once loop clamp=8" the names
    // are 0, 1 and 8, and a further one would be 9.
    if (equals != entry.npos) number = Parsed<int32_t>(entry.substr(equals + 1));
    if (entry.substr(0, equals) == text) return number;
    ++number;
  }
  IsNo(text, fmt::format("one of: {}", names));
}

}  // namespace vorn

// How the value of a setting is written. Each of these throws Mistake for a text that is none.
// A type of one's own gets a ParseSetting beside it, in its name space.
#pragma once

#include <concepts>
#include <cstdint>
#include <string>
#include <string_view>
#include <type_traits>
#include <vector>

#include "engine/scene/layers.h"
#include "foundation/math/color.h"
#include "foundation/math/curve.h"
#include "foundation/math/quaternion.h"
#include "foundation/math/rect.h"
#include "foundation/math/vector2.h"
#include "foundation/math/vector4.h"

namespace vorn {

void ParseSetting(std::string_view text, bool& value);  // true, false
void ParseSetting(std::string_view text, int32_t& value);
void ParseSetting(std::string_view text, float& value);
void ParseSetting(std::string_view text, std::string& value);

// "1 2.5 0"; a single number stands for all.
void ParseSetting(std::string_view text, Vector2& value);
void ParseSetting(std::string_view text, Vector3& value);
void ParseSetting(std::string_view text, Vector4& value);
void ParseSetting(std::string_view text, Quaternion& value);  // "0 90 0": [degrees] about x, y, z
void ParseSetting(std::string_view text, Rect& value);        // "x y width height"

// "#ffc53d", "#ffc53d80" or a name from the theme; "ink 85%" takes that much of its alpha.
void ParseSetting(std::string_view text, Color& value);
// Names from the theme or numbers: "default foreground", "all", "all -ui", "none".
void ParseSetting(std::string_view text, LayerMask& value);
// Keys of time and value: "0 0, 0.2 1, 1 0" goes straight between them, "smooth 0 0, 1 1" rounds
// the corners and starts and ends level. "3" is constant.
void ParseSetting(std::string_view text, Curve& value);

// An enum says its names beside it. They count up from 0, or from the last "=":
//   constexpr std::string_view NamesOf(Wrap) { return "once loop clamp=8"; }
int32_t ParseEnumName(std::string_view text, std::string_view names);
template <class Enum>
requires std::is_enum_v<Enum>
void ParseSetting(std::string_view text, Enum& value) {
  value = static_cast<Enum>(ParseEnumName(text, NamesOf(Enum{})));
}

template <class T>
T Parsed(std::string_view text) {
  T value{};
  ParseSetting(text, value);
  return value;
}

// ---- For a ParseSetting of one's own ----
std::vector<std::string_view> Words(std::string_view text);    // between white space
bool TakeWord(std::string_view& text, std::string_view word);  // off its start, if it is there
Curve CurveThrough(std::vector<Curve::Key> keys, bool smooth);

}  // namespace vorn

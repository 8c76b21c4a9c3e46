// How a tween gets from its start to its end: "in" starts slowly, "out" ends slowly, and "back"
// goes a little too far.
#pragma once

#include <string_view>

namespace vorn {

// clang-format off
enum class Ease {
  kLinear,
  kInQuad, kOutQuad, kInOutQuad,
  kInCubic, kOutCubic, kInOutCubic,
  kInQuart, kOutQuart, kInOutQuart,
  kInCirc, kOutCirc, kInOutCirc,
  kInSine, kOutSine, kInOutSine,
  kInBack, kOutBack, kInOutBack,
};
// clang-format on

constexpr std::string_view NamesOf(Ease) {
  return "linear inQuad outQuad inOutQuad inCubic outCubic inOutCubic inQuart outQuart inOutQuart "
         "inCirc outCirc inOutCirc inSine outSine inOutSine inBack outBack inOutBack";
}

// The share of the way at this share of the time: exactly 0 up to 0, and exactly 1 from 1 on.
float Eased(Ease ease, float time);

}  // namespace vorn

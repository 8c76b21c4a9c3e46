// A colour that changes from 0 to 1: "0: gold, 0.3: bad, 1: bad 0%", or just "gold".
#pragma once

#include <string_view>
#include <vector>

#include "foundation/math/color.h"

namespace vorn {

struct Gradient {
  struct Key {
    float time = 0;
    Color color;
  };

  Color At(float time) const;  // white without keys

  std::vector<Key> keys;  // their times grow
};
void ParseSetting(std::string_view text, Gradient& gradient);

}  // namespace vorn

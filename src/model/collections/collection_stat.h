// One figure of a player's collection as the screens show it.
#pragma once

#include <cstdint>
#include <string>

namespace vorn {

struct CollectionStat {
  std::string key;  // a text key, or a text in the player's language
  int32_t current = 0;
  int32_t max = 0;    // 0 for a figure without a total
  int32_t stars = 0;  // of whom it counts, if that is what the text says

  // "1,234", or "12/40".
  std::string FormattedString() const;
};

}  // namespace vorn

/*
 * Reads a gradient's keys from text and blends between the two around a time; the parser insists
 * on growing times, which the search and the division in At need.
 */
#include "engine/drawing/gradient.h"

#include <algorithm>

#include "engine/templates/element.h"
#include "engine/templates/setting_text.h"
#include "foundation/text/split.h"

namespace vorn {

Color Gradient::At(float time) const {
  if (keys.empty()) return kWhite;
  // The first key after `time`. With keys at 0, 0.3 and 1, a time of 0.65 lies halfway between the
  // last two.
  const auto next = std::ranges::upper_bound(keys, time, {}, &Key::time);
  if (next == keys.begin()) return next->color;
  const Key& last = next[-1];
  if (next == keys.end()) return last.color;
  return last.color + (next->color - last.color) * ((time - last.time) / (next->time - last.time));
}

void ParseSetting(std::string_view text, Gradient& gradient) {
  gradient.keys.clear();
  for (const std::string& entry : SplitByComma(text)) {
    const size_t colon = entry.find(':');
    const float time = colon == entry.npos ? 0 : Parsed<float>(entry.substr(0, colon));
    if (!gradient.keys.empty() && time <= gradient.keys.back().time) {
      throw Mistake("the times of a gradient must grow");
    }
    // Without a colon, npos + 1 wraps to 0 and the whole entry is the colour.
    gradient.keys.push_back({time, Parsed<Color>(entry.substr(colon + 1))});
  }
}

}  // namespace vorn

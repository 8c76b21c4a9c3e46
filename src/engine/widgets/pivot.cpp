/*
 * Reads margins from text, where the number of words decides the form.
 */
#include "engine/widgets/pivot.h"

#include "engine/templates/setting_text.h"

namespace vorn {

void ParseSetting(std::string_view text, Insets& value) {
  if (Words(text).size() <= 2) {
    // "16 8" gives left and right 16, top and bottom 8.
    const auto [sides, ends] = Parsed<Vector2>(text);
    value = {sides, ends, sides, ends};
  } else {
    const auto [left, top, right, bottom] = Parsed<Vector4>(text);
    value = {left, top, right, bottom};
  }
}

}  // namespace vorn

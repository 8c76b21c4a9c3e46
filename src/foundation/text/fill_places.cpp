/*
 * Fills numbered marks in turn; each value replaces only the first occurrence of its mark, and
 * marks without a value stay.
 */
#include "foundation/text/fill_places.h"

namespace vorn {

std::string FillPlaces(std::string text, const std::vector<std::string>& values) {
  for (size_t i = 0; i < values.size(); ++i) {
    const std::string mark = "{" + std::to_string(i) + "}";
    const size_t at = text.find(mark);
    if (at != text.npos) text.replace(at, mark.size(), values[i]);
  }
  return text;
}

}  // namespace vorn

/*
 * Cuts hand-written lists at the commas and passes each part through Trim, which reads whole code
 * points so that it can recognize white space beyond ASCII.
 */
#include "foundation/text/split.h"

#include <algorithm>

#include "foundation/text/utf8.h"

namespace vorn {
namespace {

bool IsWhiteSpace(char32_t code) {
  return (code >= 0x09 && code <= 0x0D) || code == 0x20 || code == 0x85 || code == 0xA0 ||
         code == 0x1680 || (code >= 0x2000 && code <= 0x200A) || code == 0x2028 || code == 0x2029 ||
         code == 0x202F || code == 0x205F || code == 0x3000;
}

}  // namespace

std::string_view Trim(std::string_view text) {
  size_t start = text.size();
  size_t end = 0;
  for (size_t position = 0; position < text.size();) {
    const size_t character = position;
    if (IsWhiteSpace(NextCodePoint(text, position))) continue;
    // While end is 0, only white space has been met: the first other character moves it to 1 or
    // more.
    if (end == 0) start = character;
    end = position;
  }
  return start < end ? text.substr(start, end - start) : std::string_view();
}

std::vector<std::string> SplitByComma(std::string_view text) {
  std::vector<std::string> parts;
  if (text.empty()) return parts;
  // The bound includes text.size(), so "a," still gives the empty part behind its comma: start is
  // then 2, equal to the size.
  for (size_t start = 0; start <= text.size();) {
    const size_t comma = std::min(text.find(',', start), text.size());
    parts.emplace_back(Trim(text.substr(start, comma - start)));
    start = comma + 1;
  }
  return parts;
}

}  // namespace vorn

#include "system/text/char_utils.h"

#include <unicode/uchar.h>

#include "foundation/text/utf8.h"

namespace vorn {

bool IsValidNameInput(std::string_view text) {
  bool blankAllowed = false;
  for (size_t next = 0; next < text.size();) {
    const auto character = static_cast<UChar32>(NextCodePoint(text, next));
    const bool isBlank = u_isUWhiteSpace(character);
    if (isBlank ? !blankAllowed : character > 0xFFFF || !u_isalnum(character)) return false;
    blankAllowed = !isBlank;
  }
  return true;
}

}  // namespace vorn

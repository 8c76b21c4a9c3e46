/*
 * Builds the translated experience text from two counts, with digits grouped, so 1500 and 2000
 * give "XP: 1,500 / 2,000".
 */
#include "screens/army/troops/xp_text.h"

#include "foundation/text/lang.h"
#include "foundation/text/number_text.h"

namespace vorn {

std::string GetXpText(int32_t xp, int32_t required) {
  return Lang::Tran(
      "xp-number-of-number",
      {{"Numerator", AddCommasToNumber(xp)}, {"Denominator", AddCommasToNumber(required)}},
      "XP: [Numerator] / [Denominator]");
}

}  // namespace vorn

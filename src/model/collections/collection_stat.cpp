/*
 * Turns a collected figure into display text, dropping the total when max is zero.
 */
#include "model/collections/collection_stat.h"

#include "foundation/text/number_text.h"

namespace vorn {

std::string CollectionStat::FormattedString() const {
  const std::string reached = AddCommasToNumber(current);
  return max == 0 ? reached : reached + "/" + AddCommasToNumber(max);
}

}  // namespace vorn

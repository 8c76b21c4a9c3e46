// The ranges in which requirements want their numbers.
#pragma once

#include "records/box.h"

namespace vorn {

// Both ends included. Without a range nothing is in it.
template <class Range, class Number>
bool IsInRange(const veskel::Box<Range>& range, Number number) {
  return range && range->min <= number && number <= range->max;
}

}  // namespace vorn

// A world's source of chance. Every world starts from the same state and has no seed: a battle
// repeats because its draws come in the same order. So keep to one draw in one statement.
#pragma once

#include <algorithm>
#include <cstdint>
#include <iterator>

#include "config/operations/config_values.h"
#include "foundation/random/qv_random.h"

namespace vorn {

class TileRandom : public QVRandom {
 public:
  // Of an IntRange or a FloatRange, without its upper bound. None gives 0 and takes no draw.
  template <class Bounds>
  auto GetValue(const veskel::Box<Bounds>& range) -> decltype(range->min) {
    return HasRange(range) ? Range(range->min, std::max(range->min, range->max)) : 0;
  }
};

}  // namespace vorn

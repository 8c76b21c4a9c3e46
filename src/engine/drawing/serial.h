// A number to sort by that, unlike an address, is the same in every run of the program.
#pragma once

#include <cstdint>

namespace vorn {

template <class Counted>
uint32_t NextSerial() {
  static uint32_t last = 0;
  return ++last;
}

}  // namespace vorn

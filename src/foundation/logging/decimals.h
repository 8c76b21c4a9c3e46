// A fraction as a part of a log message, with so many decimal places rather than all of them.
#pragma once

#include "foundation/logging/char_array.h"

namespace vorn {

struct Decimals {
  float number;
  int atMost = 2;
  int atLeast = 0;
};

inline void WriteText(CharArray& out, const Decimals& decimals) {
  out.Write(decimals.number, decimals.atMost, decimals.atLeast);
}

}  // namespace vorn

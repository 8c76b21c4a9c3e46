// Captured call stacks of logged errors.
#pragma once

#include <string>
#include <vector>

#include "foundation/logging/char_array.h"

namespace vorn {

// What the platform cannot tell of a frame stays empty or 0.
struct StackFrame {
  std::string file;
  int line = 0;
  int column = 0;
  std::string method;
  std::string parameterTypes;
  int64_t codeOffset = 0;
};

using StackTrace = std::vector<StackFrame>;  // innermost frame first

// One line for each frame. Automatic error codes are made from this text.
void WriteText(CharArray& out, const StackFrame& frame);
void WriteText(CharArray& out, const StackTrace& stack);

// Called for every error on the thread that logs it. Whoever can walk the stack sets it at
// start-up; until then errors have none.
inline StackTrace (*CaptureStack)() = nullptr;

}  // namespace vorn

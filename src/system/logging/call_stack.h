// The calling thread's stack, for logged errors: `CaptureStack = CaptureCallStack` at start-up.
#pragma once

#include <string>

#include "foundation/logging/stack_trace.h"

namespace vorn {

// Methods have names where the program exports them; `codeOffset` counts from the method's start,
// else from that of the program or library.
StackTrace CaptureCallStack();

// The readable form of a compiler's name for a function or type.
std::string Demangled(const char* symbol);

}  // namespace vorn

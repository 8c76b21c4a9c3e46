#include "system/logging/call_stack.h"

#include <gtest/gtest.h>

#include "foundation/logging/captured_log.h"

namespace vorn {
namespace {

// Automatic error codes come from the stack: one for each place, whatever the message says.
TEST(CallStack, TellsPlacesApart) {
  const CapturedLog log;
  CaptureStack = CaptureCallStack;
  const volatile int count = 2;  // volatile: unrolled, the loop would be two places
  for (int i = 0; i < count; ++i) Logger::Error(0, i == 0 ? "first" : "second");
  Logger::Error(0, "third");
  CaptureStack = nullptr;

  const auto CodeOf = [](int64_t index) { return Logger::Ring().GetLogLine(index)->errorCode; };
  EXPECT_FALSE(Logger::Ring().GetLogLine(0)->stackTrace.empty());
  EXPECT_EQ(CodeOf(0), CodeOf(1));
  EXPECT_NE(CodeOf(1), CodeOf(2));
}

}  // namespace
}  // namespace vorn

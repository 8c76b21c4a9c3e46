// One log message with its circumstances, a plain value: copy it to keep it.
#pragma once

#include <chrono>
#include <cstdint>
#include <exception>
#include <string>
#include <string_view>

#include "foundation/logging/char_array.h"
#include "foundation/logging/log_level.h"
#include "foundation/logging/stack_trace.h"

namespace vorn {

struct LogEntry {
  std::chrono::system_clock::time_point timestamp;
  LogLevel level = LogLevel::Debug;
  std::string channel;  // empty: none
  int32_t errorCode = 0;
  uint32_t repetitions = 1;  // how often the message came in a row
  std::exception_ptr exception;
  StackTrace stackTrace;
  CharArray message;

  // "09:15:02.004 I\tUI\t3x\tMarkAppScreen init", in local time.
  void WriteFull(CharArray& out) const;

  // Same level, channel, text and code.
  bool IsDuplicateOf(const LogEntry& previous) const;

  // A code from 900,000,000 to 999,999,999, made from the call stack or else from the start of the
  // message.
  int32_t GetErrorHashCode() const;
};

// Local time as "09:05:03.007".
void WriteLogTime(CharArray& out, std::chrono::system_clock::time_point time);

// The same on every device and in every run, so it may be stored and compared. Looks at no more
// than `maxUnits` UTF-16 units and stops at a NUL.
int32_t GetStableMessageHash(std::string_view message, size_t maxUnits = std::string_view::npos);

}  // namespace vorn

/*
 * Formats a log entry as one line and derives the codes that group errors. GetErrorHashCode hashes
 * the text of the call stack, or the start of the message where there is no stack, through
 * GetStableMessageHash and folds the result into a fixed range. Any change to that arithmetic
 * changes the codes, which then no longer match stored ones.
 */
#include "foundation/logging/log_entry.h"

#include <cstdlib>
#include <ctime>

#include "foundation/text/utf8.h"

namespace vorn {

void LogEntry::WriteFull(CharArray& out) const {
  WriteLogTime(out, timestamp);
  out.Write(' ').Write(Name(level).substr(0, 1)).Write('\t');
  // Only a to z change, so the bytes of other UTF-8 characters stay whole.
  for (const char c : channel)
    out.Write(c >= 'a' && c <= 'z' ? static_cast<char>(c - 'a' + 'A') : c);
  out.Write('\t');
  if (repetitions > 1) out.Write(repetitions).Write("x\t");
  out.Write(message.View());
}

bool LogEntry::IsDuplicateOf(const LogEntry& previous) const {
  return level == previous.level && channel == previous.channel && message == previous.message &&
         errorCode == previous.errorCode;
}

int32_t LogEntry::GetErrorHashCode() const {
  int32_t hash;
  if (stackTrace.empty()) {
    // Ten units only, so messages that differ later on, such as in a number, share a code.
    hash = GetStableMessageHash(message.View(), 10);
  } else {
    CharArray text;
    WriteText(text, stackTrace);
    hash = GetStableMessageHash(text.View());
  }
  // The remainder comes first because std::abs has no defined result for the lowest int32_t. A
  // hash of -123456789 becomes -23456789 and then 923456789.
  return std::abs(hash % 100'000'000) + 900'000'000;
}

void WriteLogTime(CharArray& out, std::chrono::system_clock::time_point time) {
  using std::chrono::floor, std::chrono::milliseconds, std::chrono::seconds;
  // Rounding down keeps the milliseconds between 0 and 999, even for times before 1970.
  const auto second = floor<seconds>(time);
  const std::time_t clock = std::chrono::system_clock::to_time_t(second);
  std::tm local{};
  localtime_r(&clock, &local);
  out.WriteRaw(local.tm_hour, 2).Write(':').WriteRaw(local.tm_min, 2).Write(':');
  out.WriteRaw(local.tm_sec, 2).Write('.').WriteRaw(floor<milliseconds>(time - second).count(), 3);
}

int32_t GetStableMessageHash(std::string_view message, size_t maxUnits) {
  uint32_t even = 5381;
  uint32_t odd = 5381;
  size_t count = 0;
  ForEachUtf16Unit(message, [&](char16_t unit) {
    if (count == maxUnits || unit == 0) return false;
    uint32_t& hash = count % 2 == 0 ? even : odd;
    hash = (hash * 33) ^ unit;
    ++count;
    return true;
  });
  return static_cast<int32_t>(even + odd * 1566083941u);
}

}  // namespace vorn

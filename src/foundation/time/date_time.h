// Moments and spans of time in whole milliseconds, and their way to and from the Unix numbers in
// which servers and records give them. All moments are UTC.
#pragma once

#include <chrono>
#include <cstdint>

namespace vorn {

class CharArray;

using TimeSpan = std::chrono::milliseconds;
using DateTime = std::chrono::sys_time<TimeSpan>;

// What a moment can be: the years 1 to 9999. The first stands for "never" in many fields.
inline constexpr DateTime kMinDateTime = std::chrono::sys_days(std::chrono::year(1) / 1 / 1);
inline constexpr DateTime kMaxDateTime =
    std::chrono::sys_days(std::chrono::year(10000) / 1 / 1) - TimeSpan(1);

inline int64_t DateTimeToUnixMs(DateTime dateTime) {
  return dateTime.time_since_epoch().count();
}

// A number beyond the years above gives the first or the last moment.
DateTime UnixMsToDateTime(int64_t unixTimeStampInMS);
DateTime UnixSecondsToDateTime(int64_t unixTimeStampInSeconds);

// Whole seconds, cut off toward 1970. They end in 2038.
int32_t DateTimeToUnixSecs(DateTime dateTime);

// A float tells present moments apart only when they are some two minutes from each other.
float DateTimeToUnixTimestampFloat(DateTime dateTime);

// For logs: "2024-03-01 12:34:56".
void WriteText(CharArray& out, DateTime dateTime);

}  // namespace vorn

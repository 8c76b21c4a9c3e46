/*
 * Converts between DateTime and Unix numbers and writes moments for logs. Both ways in clamp to
 * the range from kMinDateTime to kMaxDateTime; both ways out to seconds go through milliseconds
 * and a double.
 */
#include "foundation/time/date_time.h"

#include <algorithm>

#include "foundation/logging/char_array.h"
#include "foundation/math/rounding.h"

namespace vorn {
namespace {

constexpr double kMsPerSecond = 1000;

}  // namespace

DateTime UnixMsToDateTime(int64_t unixTimeStampInMS) {
  return std::clamp(DateTime(TimeSpan(unixTimeStampInMS)), kMinDateTime, kMaxDateTime);
}

DateTime UnixSecondsToDateTime(int64_t unixTimeStampInSeconds) {
  using std::chrono::duration_cast, std::chrono::seconds;
  // Limited while still in seconds, because turning an extreme number into milliseconds first
  // would overflow 64 bits.
  const seconds limited = std::clamp(seconds(unixTimeStampInSeconds),
                                     duration_cast<seconds>(kMinDateTime.time_since_epoch()),
                                     duration_cast<seconds>(kMaxDateTime.time_since_epoch()));
  return DateTime(limited);
}

int32_t DateTimeToUnixSecs(DateTime dateTime) {
  return TruncateToInt(static_cast<double>(DateTimeToUnixMs(dateTime)) / kMsPerSecond);
}

float DateTimeToUnixTimestampFloat(DateTime dateTime) {
  return static_cast<float>(static_cast<double>(DateTimeToUnixMs(dateTime)) / kMsPerSecond);
}

void WriteText(CharArray& out, DateTime dateTime) {
  // Floor, not a cast toward zero, keeps the time of day from being negative before 1970: -1 ms is
  // 1969-12-31 23:59:59.
  const auto day = std::chrono::floor<std::chrono::days>(dateTime);
  const std::chrono::year_month_day date(day);
  const std::chrono::hh_mm_ss time(dateTime - day);
  out.WriteRaw(int{date.year()}, 4).Write('-').WriteRaw(unsigned{date.month()}, 2).Write('-');
  out.WriteRaw(unsigned{date.day()}, 2).Write(' ').WriteRaw(time.hours().count(), 2).Write(':');
  out.WriteRaw(time.minutes().count(), 2).Write(':').WriteRaw(time.seconds().count(), 2);
}

}  // namespace vorn

/*
 * Checks conversions between Unix times and DateTime in both directions, with negative times and
 * numbers far outside the calendar, which end at its first or last moment.
 */
#include "foundation/time/date_time.h"

#include <gtest/gtest.h>

#include <limits>

#include "foundation/logging/log_part.h"

namespace vorn {
namespace {

std::string TextOf(DateTime dateTime) {
  CharArray text;
  WritePart(text, dateTime);
  return text.ToString();
}

TEST(DateTime, ConvertsUnixNumbers) {
  EXPECT_EQ(UnixMsToDateTime(0), DateTime());
  EXPECT_EQ(TextOf(UnixMsToDateTime(1709296496789)), "2024-03-01 12:34:56");
  EXPECT_EQ(UnixSecondsToDateTime(1709296496), UnixMsToDateTime(1709296496000));
  EXPECT_EQ(DateTimeToUnixMs(UnixMsToDateTime(-1709296496789)), -1709296496789);
  // Milliseconds are cut towards zero, so -1999 gives -1 and not -2.
  EXPECT_EQ(DateTimeToUnixSecs(UnixMsToDateTime(1999)), 1);
  EXPECT_EQ(DateTimeToUnixSecs(UnixMsToDateTime(-1999)), -1);
  // Floats of this size are 128 apart, so 1709296496.789 becomes 1709296512.
  EXPECT_EQ(DateTimeToUnixTimestampFloat(UnixMsToDateTime(1709296496789)), 1709296512.0f);
}

// Servers and files may hold any number.
TEST(DateTime, LimitsWhatIsNoDate) {
  constexpr int64_t kMin = std::numeric_limits<int64_t>::min();
  constexpr int64_t kMax = std::numeric_limits<int64_t>::max();
  EXPECT_EQ(TextOf(UnixMsToDateTime(kMin)), "0001-01-01 00:00:00");
  // As milliseconds this number would overflow an int64_t, so it has to be limited before it is
  // multiplied.
  EXPECT_EQ(TextOf(UnixSecondsToDateTime(kMin)), "0001-01-01 00:00:00");
  EXPECT_EQ(TextOf(UnixMsToDateTime(kMax)), "9999-12-31 23:59:59");
  EXPECT_EQ(TextOf(UnixSecondsToDateTime(kMax)), "9999-12-31 23:59:59");
  // The seconds are an int32_t, which the year 9999 exceeds by far.
  EXPECT_EQ(DateTimeToUnixSecs(kMaxDateTime), std::numeric_limits<int32_t>::max());
}

}  // namespace
}  // namespace vorn

/*
 * Compares the ways to write a time span: in full, with its two largest units, with the largest
 * alone, and as a duration. They cut off what is below their smallest unit and never round up. A
 * negative span gives the caller's fallback.
 */
#include "foundation/time/time_span_text.h"

#include <gtest/gtest.h>

namespace vorn {
namespace {

using std::chrono::days, std::chrono::hours, std::chrono::minutes, std::chrono::seconds;

TEST(TimeSpanText, NamesTheLargestUnits) {
  struct Case {
    TimeSpan span;
    const char *full, *friendly, *withoutSeconds, *brief;
  };
  // The full text names each unit below the largest, even at zero, while the friendly one leaves
  // out a second unit that is zero: 400 days and 59 minutes are "400d 0h 59m 0s" and "400d".
  // TimeSpan counts milliseconds, so 30'999 is 30s.
  const Case cases[] = {
      {days(1) + hours(2) + minutes(3) + seconds(4), "1d 2h 3m 4s", "1d 2h", "1d 2h", "1d"},
      {days(400) + minutes(59), "400d 0h 59m 0s", "400d", "400d", "400d"},
      {hours(23) + minutes(59), "23h 59m 0s", "23h 59m", "23h 59m", "23h"},
      {hours(1), "1h 0m 0s", "1h", "1h", "1h"},
      {seconds(65), "1m 5s", "1m 5s", "1m", "1m"},
      {minutes(1), "1m 0s", "1m 0s", "1m", "1m"},
      {TimeSpan(30'999), "30s", "30s", "0m", "30s"},
      {seconds(0), "0s", "0s", "0m", "0s"},
      {seconds(-5), "-5s", "0s", "0m", "0s"},
  };
  for (const Case& c : cases) {
    SCOPED_TRACE(c.full);
    EXPECT_EQ(CreateFullTimeSpanString(c.span), c.full);
    EXPECT_EQ(CreateFriendlyTimeSpanString(c.span), c.friendly);
    // The empty fallback is passed here, so the negative row gives an empty text and not the 0m of
    // the table.
    EXPECT_EQ(CreateFriendlyTimeSpanString(c.span, "", true),
              c.span < TimeSpan(0) ? "" : c.withoutSeconds);
    EXPECT_EQ(CreateShortTimeSpanString(c.span), c.brief);
  }
}

TEST(TimeSpanText, ADurationHasNoEmptySeconds) {
  // Unlike the full text, which writes "1m 0s", a duration drops units that are zero, unless
  // nothing else is left.
  EXPECT_EQ(CreateDurationString(minutes(5)), "5m");
  EXPECT_EQ(CreateDurationString(seconds(90)), "1m 30s");
  EXPECT_EQ(CreateDurationString(hours(1)), "1h");
  EXPECT_EQ(CreateDurationString(seconds(0)), "0s");
}

TEST(TimeSpanText, OnlyANegativeSpanGivesTheFallback) {
  // One millisecond below zero is already negative, though it would be cut to 0 seconds. Zero
  // itself gives no fallback.
  EXPECT_EQ(CreateFullTimeSpanString(TimeSpan(-1), "over"), "over");
  EXPECT_EQ(CreateFriendlyTimeSpanString(TimeSpan(-1), ""), "");
  EXPECT_EQ(CreateShortTimeSpanString(TimeSpan(-1), "over"), "over");
  EXPECT_EQ(CreateShortTimeSpanString(TimeSpan(0), "over"), "0s");
}

}  // namespace
}  // namespace vorn

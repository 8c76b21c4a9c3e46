/*
 * Checks a clock that follows the server: its answer sets an offset, and from then on the time is
 * that of the device plus the offset and any debug minutes. ManualClock keeps the device's time
 * still, so results can be compared to the millisecond, and CapturedLog shows what was logged.
 */
#include "foundation/time/server_time.h"

#include <gtest/gtest.h>

#include <limits>

#include "foundation/logging/captured_log.h"
#include "foundation/time/manual_clock.h"

namespace vorn {
namespace {

// This is 2024-03-01 12:34:56, the local time in the log text below.
constexpr int64_t kDeviceMs = 1709296496000;

TEST(ServerTime, FollowsTheServerFromItsAnswerOn) {
  CapturedLog log;
  ManualClock device(UnixMsToDateTime(kDeviceMs));
  ServerTime time;
  EXPECT_EQ(time.GetCurrentTimeLongMs(), kDeviceMs);

  time.SetCurrentTime(kDeviceMs + 90'500);
  device.Advance(TimeSpan(250));
  EXPECT_EQ(time.GetCurrentTimeLongMs(), kDeviceMs + 90'750);
  EXPECT_EQ(time.ServerToLocalTime(time.GetCurrentTime()), DeviceClock::Now());
  EXPECT_EQ(log.Lines(),
            (std::vector<std::string>{"Info comms: Server time set: 2024-03-01 12:36:26, "
                                      "msOffsetFromLocal: 90500\nLocal time: 2024-03-01 12:34:56, "
                                      "calculated server time: 2024-03-01 12:36:26"}));

  // Debug minutes come on top and leave the server's offset alone: 90750 + 2 * 60000 = 210750.
  // They add up, so -2 takes them back.
  time.AddDebugMinutes(2);
  EXPECT_EQ(time.GetCurrentTimeLongMs(), kDeviceMs + 210'750);
  EXPECT_EQ(time.ServerTimeMsOffset(), 90'500);
  time.AddDebugMinutes(-2);
  EXPECT_EQ(time.GetCurrentTimeLongMs(), kDeviceMs + 90'750);
}

TEST(ServerTime, LogsChangesOfMoreThanASecond) {
  CapturedLog log;
  ManualClock device(UnixMsToDateTime(kDeviceMs));
  ServerTime time;
  size_t logged = 0;
  // Each offset is judged against the one before, starting from 0. The steps are 1000, 1000, 1001,
  // 1000 and 1001, so only the third and the fifth are logged.
  for (const int64_t offset : {1000, 0, 1001, 1, -1000}) {
    // Has to be worked out before SetCurrentTime replaces the old offset.
    const bool far = std::abs(offset - time.ServerTimeMsOffset()) > 1000;
    time.SetCurrentTime(kDeviceMs + offset);
    logged += far;
    EXPECT_EQ(time.ServerTimeMsOffset(), offset);
    EXPECT_EQ(log.Lines().size(), logged) << offset;
  }
  EXPECT_EQ(logged, 2u);
}

TEST(ServerTime, LimitsATimeThatIsNoDate) {
  CapturedLog log;
  ServerTime time;
  time.SetCurrentTime(std::numeric_limits<int64_t>::min());
  time.SetCurrentTime(std::numeric_limits<int64_t>::max());
  // No ManualClock is in place and the device's clock runs on, so the time only has to be within a
  // second of the last date.
  EXPECT_GT(time.GetCurrentTime(), kMaxDateTime - std::chrono::seconds(1));
}

}  // namespace
}  // namespace vorn

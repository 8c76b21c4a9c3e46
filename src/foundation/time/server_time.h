// The game server's clock, by which every timer that the player sees is computed. A login learns
// how far the device's clock is off; until then the two agree.
#pragma once

#include <atomic>
#include <cstdint>

#include "foundation/time/date_time.h"

namespace vorn {

class ServerTime {
 public:
  // The one for the whole process. Its offset outlives a logout.
  static ServerTime& Instance();

  DateTime GetCurrentTime() const;
  int64_t GetCurrentTimeLongMs() const { return DateTimeToUnixMs(GetCurrentTime()); }

  // From the server's clock to the device's, and back. Neither has to do with time zones.
  DateTime ServerToLocalTime(DateTime serverTime) const { return serverTime - TotalOffset(); }
  DateTime LocalToServerTime(DateTime localTime) const { return localTime + TotalOffset(); }

  void SetCurrentTime(int64_t serverUnixUtcTime);

  // Server time less device time [ms], without the debug shift.
  int64_t ServerTimeMsOffset() const { return serverTimeMsOffset_; }

  // Moves the server's clock on, or back, for whoever tests timers.
  void AddDebugMinutes(int32_t amount) { debugOffsetMs_ += int64_t{amount} * 60'000; }

 private:
  TimeSpan TotalOffset() const { return TimeSpan(serverTimeMsOffset_ + debugOffsetMs_); }

  // Written by the main thread, read by any.
  std::atomic<int64_t> serverTimeMsOffset_ = 0;
  std::atomic<int64_t> debugOffsetMs_ = 0;
};

}  // namespace vorn

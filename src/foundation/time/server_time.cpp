/*
 * Holds the offset between server and device clock and adds it to each reading of DeviceClock.
 * SetCurrentTime learns the offset from a server time in Unix milliseconds and logs it when it has
 * moved by more than a second.
 */
#include "foundation/time/server_time.h"

#include "foundation/logging/logger.h"
#include "foundation/time/device_clock.h"

namespace vorn {

ServerTime& ServerTime::Instance() {
  static ServerTime instance;
  return instance;
}

DateTime ServerTime::GetCurrentTime() const {
  return LocalToServerTime(DeviceClock::Now());
}

void ServerTime::SetCurrentTime(int64_t serverUnixUtcTime) {
  const DateTime local = DeviceClock::Now();
  const DateTime server = UnixMsToDateTime(serverUnixUtcTime);
  const int64_t offset = (server - local).count();
  // The exchange returns the old offset: 4200 followed by 5000 is a change of 800 ms, stored but
  // not logged.
  const int64_t change = offset - serverTimeMsOffset_.exchange(offset);
  if (change >= -1000 && change <= 1000) return;

  CharArray message;
  message.Write("Server time set: ");
  WriteText(message, server);
  message.Write(", msOffsetFromLocal: ").WriteRaw(offset).Write("\nLocal time: ");
  WriteText(message, local);
  message.Write(", calculated server time: ");
  WriteText(message, LocalToServerTime(local));
  Logger::InfoCh(LogChannels::Comms, message);
}

}  // namespace vorn

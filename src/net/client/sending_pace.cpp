#include "net/client/sending_pace.h"

#include <algorithm>

#include "records/config/game.h"

namespace vorn {
namespace {

TimeSpan Within(TimeSpan floor, TimeSpan ceiling, int32_t ms) {
  return std::clamp(TimeSpan(ms), floor, ceiling);
}

}  // namespace

SendingPace::SendingPace(const config::Globals& globals) {
  using namespace std::chrono_literals;
  batchSize = static_cast<size_t>(std::clamp(globals.networkBatchSize, 1, kMaxBatchSize));
  flushInterval = Within(0s, 60s, globals.networkFlushInterval);
  minSendDelayAfterResponse = Within(0s, 10s, globals.minSendDelayAfterResponseMs);
  pollInterval = Within(2s, 10min, globals.networkPollInterval);
  connectInterval = Within(1s, 60s, globals.networkConnectInterval);
  retryCount = std::clamp(globals.networkRetryCount, 0, 20);
  retryWaitTime = Within(500ms, 10s, globals.networkRetryWaitTime);
}

}  // namespace vorn

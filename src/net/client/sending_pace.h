// How much the client sends at once, and how often, as the game config has it. Each number has a
// floor and a ceiling, for all who go by it: a mistake there could else keep the client from the
// server, and so from the config in which it is mended.
#pragma once

#include <cstddef>
#include <cstdint>

#include "foundation/time/date_time.h"
#include "records/forward.h"

namespace vorn {

struct SendingPace {
  static constexpr int32_t kMaxBatchSize = 100;

  explicit SendingPace(const config::Globals& globals);

  size_t batchSize;                    // commands in a batch
  TimeSpan flushInterval;              // from a reply to the next batch, if nothing is urgent
  TimeSpan minSendDelayAfterResponse;  // the same, if something is
  TimeSpan pollInterval;

  // ---- The connection ----
  TimeSpan connectInterval;
  int32_t retryCount;
  TimeSpan retryWaitTime;
};

}  // namespace vorn

// Where the gateway is, and how patient the transport is with it.
#pragma once

#include <cstdint>
#include <string>

#include "foundation/time/date_time.h"

namespace vorn {

struct NetworkConfiguration {
  // A redirect of the gateway changes these three.
  std::string host;
  int32_t port = 443;
  bool useSsl = true;

  std::string trustStore;      // a PEM file of roots; empty: the system's
  bool useCompression = true;  // replies may come packed

  TimeSpan connectionTimeout{15'000};
  // For a call without a limit of its own; also the longest silence while any call waits.
  TimeSpan responseTimeout{25'000};
  TimeSpan keepAliveTimer{10'000};    // from the last send to a ping; 0: no pings
  int32_t retryCount = 3;             // attempts to connect, after the first
  TimeSpan retryWaitTime{2'000};      // before each of them but the first
  TimeSpan longestGap{75'000};        // for which a line that stood may be gone, however many fail
  TimeSpan timeTravelTolerance{500};  // a clock that goes back further restarts the connection
};

}  // namespace vorn

// Battle stones and raid tokens grow back one by one while there is room for them.
#pragma once

#include <algorithm>
#include <cstdint>
#include <optional>

#include "foundation/math/rounding.h"
#include "foundation/time/date_time.h"

namespace vorn {

// The request that collects what has grown since the last harvest; none without a whole one, or
// without room for it. What is left of a period counts towards the next.
template <class Request>
std::optional<Request> GetRegenerated(int64_t room, TimeSpan period, DateTime lastHarvest,
                                      DateTime now) {
  if (period <= TimeSpan::zero()) return std::nullopt;
  const int64_t count = std::min<int64_t>(room, (now - lastHarvest) / period);
  if (count < 1) return std::nullopt;
  return Request{.harvested = Saturate(count),
                 .harvestToTime = DateTimeToUnixMs(lastHarvest + count * period),
                 .harvestingAtTime = DateTimeToUnixMs(now)};
}

}  // namespace vorn

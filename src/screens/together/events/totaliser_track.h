// The way up an event's milestones, which are listed from the highest down to the start below the
// last of them.
#pragma once

#include <cstddef>
#include <cstdint>
#include <span>

#include "records/config/live.h"

namespace vorn {

// What leads from one of them up to the next.
struct TotaliserStretch {
  float progress = 0;       // the share that is behind the user
  bool holdsTotal = false;  // he stands on it
};

// `points` are those of the present round. The start has the index after the last milestone's.
TotaliserStretch GetStretchAbove(std::span<const liveconfig::TotaliserReward> milestones,
                                 size_t index, int32_t points);

}  // namespace vorn

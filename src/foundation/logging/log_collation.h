// Text of the log ring for bug reports and remote log records, one full line for each entry, oldest
// first.
#pragma once

#include <string>
#include <string_view>

#include "foundation/logging/log_ring.h"

namespace vorn {

// How many of the latest entries of each level a counted collation keeps.
struct CollaterConfig {
  int maxDebug = 20;
  int maxInfo = 20;
  int maxLog = 20;
  int maxWarning = 20;
  int maxError = 20;
};

// The report: `message`, the latest lines, all errors, all warnings and, when a channel is given,
// everything on that channel, upper and lower case alike.
std::string Collate(const LogRing& ring, std::string_view message,
                    std::string_view calloutLogChannel = {});

// Appends the newest line and up to `numToCollate` before it.
void CollateLatestMessagesTo(std::string& text, const LogRing& ring, int64_t numToCollate);

// Appends the kept lines, with `gap` on a line of its own wherever some were left out between them.
void CollateCountedMessages(std::string& text, const LogRing& ring, const CollaterConfig& maxes,
                            std::string_view gap = "...");

}  // namespace vorn

// Names an entry of the current log ring. It has no value once the ring has dropped the entry;
// after the ring was cleared it may name a newer one.
#pragma once

#include "foundation/logging/log_ring.h"
#include "foundation/logging/logger.h"

namespace vorn {

struct LogEntryReference {
  int64_t logIndex = -1;

  bool HasValue() const { return Logger::Ring().HaveLogEntry(logIndex); }
  explicit operator bool() const { return HasValue(); }
  std::optional<LogEntry> Value() const { return Logger::Ring().GetLogLine(logIndex); }
  void Clear() { logIndex = -1; }
};

}  // namespace vorn

// Prints every log message: warnings and errors to the standard error, the rest to the standard
// output.
#pragma once

#include "foundation/logging/log_ring.h"

namespace vorn {

class ConsoleLogger : public ILogHandler {
 public:
  void HandleLog(int64_t entryIndex, const LogEntry& entry) override;
};

}  // namespace vorn

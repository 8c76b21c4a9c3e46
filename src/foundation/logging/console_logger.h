// Prints log messages: warnings and errors to the standard error, the rest to the standard
// output.
#pragma once

#include "foundation/logging/log_ring.h"

namespace vorn {

class ConsoleLogger : public ILogHandler {
 public:
  // A lower level is for a program whose standard output is taken.
  explicit ConsoleLogger(LogLevel toErrorFrom = LogLevel::Warn) : toErrorFrom_(toErrorFrom) {}

  void HandleLog(int64_t entryIndex, const LogEntry& entry) override;

  LogLevel from = LogLevel::Debug;  // it leaves out what is below

 private:
  LogLevel toErrorFrom_;
};

}  // namespace vorn

// For a tool that goes on after an error in the log, and still has to end with a failure. It prints
// only warnings and errors.
#pragma once

#include "foundation/logging/console_logger.h"
#include "foundation/logging/logger.h"

namespace vorn {

class ErrorWatch : public ConsoleLogger {
 public:
  // Takes over the process's log, for good.
  static const ErrorWatch& Install() {
    static ErrorWatch watch;
    Logger::Init({&watch});
    return watch;
  }

  int ExitStatus() const { return sawError_ ? 1 : 0; }

 private:
  ErrorWatch() { from = LogLevel::Warn; }

  void HandleLog(int64_t entryIndex, const LogEntry& entry) override {
    sawError_ |= entry.level >= LogLevel::Error;
    ConsoleLogger::HandleLog(entryIndex, entry);
  }

  bool sawError_ = false;
};

}  // namespace vorn

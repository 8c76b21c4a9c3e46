// Catches what is logged while it lives, so that a test can look at it and the console stays clean.
#pragma once

#include <string>
#include <vector>

#include "foundation/logging/log_ring.h"
#include "foundation/logging/logger.h"

namespace vorn {

class CapturedLog {
 public:
  explicit CapturedLog(std::vector<ILogHandler*> handlers = {}, size_t length = 1024)
      : previous_(Logger::SetRing(std::make_unique<LogRing>(std::move(handlers), length))) {}
  ~CapturedLog() { Logger::SetRing(std::move(previous_)); }
  CapturedLog(const CapturedLog&) = delete;
  CapturedLog& operator=(const CapturedLog&) = delete;

  // The messages, oldest first, as "Warn tileworld: no room".
  std::vector<std::string> Lines() const {
    std::vector<std::string> lines;
    for (int64_t index = Logger::Ring().GetEarliestIndex();
         const auto entry = Logger::Ring().GetLogLine(index); ++index) {
      std::string line(Name(entry->level));
      if (!entry->channel.empty()) line.append(" ").append(entry->channel);
      lines.push_back(line.append(": ").append(entry->message.View()));
    }
    return lines;
  }

 private:
  std::unique_ptr<LogRing> previous_;
};

}  // namespace vorn

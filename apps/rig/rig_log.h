// Takes the place of the process's log while it lives, and keeps what game and gateway write to it.
#pragma once

#include <memory>
#include <mutex>
#include <string>
#include <string_view>
#include <vector>

#include "foundation/logging/log_ring.h"

namespace vorn {

// A line reads "Warn asset: no such bundle". Any thread may log.
class RigLog : public ILogHandler {
 public:
  RigLog();
  ~RigLog() override;

  std::vector<std::string> Lines() const;
  size_t Count(std::string_view part) const;  // of the lines that hold it
  // Since the last call: every error, and each refusal or difference that the gateway reported.
  std::vector<std::string> TakeProblems();

 private:
  void HandleLog(int64_t entryIndex, const LogEntry& entry) override;

  mutable std::mutex mutex_;  // for the next two
  std::vector<std::string> lines_;
  std::vector<std::string> problems_;
  std::unique_ptr<LogRing> formerRing_;
};

}  // namespace vorn

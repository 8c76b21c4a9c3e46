// Decides which log messages become remote log records.
#pragma once

#include <functional>
#include <map>
#include <string>

#include "foundation/logging/log_entry.h"
#include "system/remote_log/logstash_logger_settings.h"

namespace vorn {

class DefaultSenderStrategy {
 public:
  virtual ~DefaultSenderStrategy() = default;

  // True from the channel's minimum level on, and from the settings' minimum error code on.
  virtual bool ShouldSendLog(const LogstashLoggerSettings& settings, const LogEntry& entry);

  // In place of the settings' minimum.
  void SetChannelMinSendLevel(std::string channel, LogLevel level) {
    levelForChannel_.insert_or_assign(std::move(channel), level);
  }

 private:
  std::map<std::string, LogLevel, std::less<>> levelForChannel_;
};

}  // namespace vorn

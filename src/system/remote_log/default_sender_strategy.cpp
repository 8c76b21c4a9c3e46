#include "system/remote_log/default_sender_strategy.h"

namespace vorn {

bool DefaultSenderStrategy::ShouldSendLog(const LogstashLoggerSettings& settings,
                                          const LogEntry& entry) {
  const auto channel = levelForChannel_.find(entry.channel);
  const LogLevel minimum =
      channel == levelForChannel_.end() ? settings.minErrorLevel : channel->second;
  return entry.level >= minimum ||
         (settings.minErrorCode != -1 && entry.errorCode >= settings.minErrorCode);
}

}  // namespace vorn

// Turns log messages into remote log records: message, circumstances, the application's own fields
// and recent log lines. A message that comes many times in a row is sent the 1st, 10th, 100th, ...
// time.
#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <mutex>
#include <optional>
#include <string_view>
#include <thread>
#include <vector>

#include "foundation/logging/log_ring.h"
#include "system/remote_log/default_sender_strategy.h"
#include "system/remote_log/log_fields.h"
#include "system/remote_log/logstash_logger_settings.h"
#include "system/remote_log/logstash_sender.h"

namespace vorn {

// Belongs to the thread that makes it, the main thread: records are built there, since their fields
// come from what lives there.
class LogstashLogger : public ILogHandler {
 public:
  LogstashLogger(const LogstashLoggerSettings& settings, DefaultSenderStrategy& strategy,
                 std::unique_ptr<ILogstashSender> sender);
  ~LogstashLogger() override;

  // The first one made; null before that.
  static LogstashLogger* Instance() { return instance; }

  // From any thread, as is the next.
  void HandleLog(int64_t entryIndex, const LogEntry& entry) override;

  // Sends a record of the caller's own, whatever the strategy says.
  void SendWithStandardFields(std::string_view message, LogFields fields = {},
                              std::optional<int32_t> errorCode = {});

  // Once a frame: builds the records of other threads, and of messages that were logged while
  // another record was being built.
  void Service();

 private:
  bool MustWait() const;
  void Later(std::function<void()> work);
  bool IsUnsentRepeat(const LogEntry& entry);
  void Send(std::string_view message, LogFields fields, std::optional<int32_t> errorCode);

  static inline LogstashLogger* instance = nullptr;

  const LogstashLoggerSettings& settings_;
  DefaultSenderStrategy& strategy_;
  const std::unique_ptr<ILogstashSender> sender_;

  const std::thread::id mainThread_ = std::this_thread::get_id();
  bool isBuilding_ = false;
  std::optional<LogEntry> previous_;  // the last message that was let through
  int64_t timesInARow_ = 0;           // how often it came, the first time included
  int64_t resendAt_ = 0;              // at this many times it is sent again

  std::mutex waitingMutex_;  // guards `waiting_`
  std::vector<std::function<void()>> waiting_;
};

}  // namespace vorn

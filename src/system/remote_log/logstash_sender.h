// Delivers remote log records, also those of times without a network: each one waits in a spool on
// disk until it has been written to a connection.
#pragma once

#include <atomic>
#include <cstdint>
#include <string_view>

#include "system/files/folder.h"
#include "system/remote_log/log_fields.h"
#include "system/remote_log/log_stream.h"

namespace vorn {

class ILogstashSender {
 public:
  virtual ~ILogstashSender() = default;

  // From any thread. Neither waits for the network nor tells of a failure.
  virtual void Send(std::string_view message, LogFields fields) = 0;
};

class LogstashSender : public ILogstashSender {
 public:
  // Sends what earlier runs have left in the spool. Nothing else may be in that folder.
  LogstashSender(const LogstashLoggerSettings& settings, Folder spool);

  void Send(std::string_view message, LogFields fields) override;

 private:
  const LogstashLoggerSettings& settings_;
  Folder spool_;
  std::atomic<int64_t> nextKeyNumber_;  // names the next record's file
  LogStream stream_;
};

// The same from memory alone, for debugging: what isn't sent when the program ends is lost.
class StreamingLogstashSender : public ILogstashSender {
 public:
  explicit StreamingLogstashSender(const LogstashLoggerSettings& settings);

  void Send(std::string_view message, LogFields fields) override;

 private:
  const LogstashLoggerSettings& settings_;
  LogStream stream_;
};

}  // namespace vorn

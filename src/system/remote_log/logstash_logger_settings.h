// Where remote log records go, which log messages become one, and what is attached to them. The
// remote loggers and their senders refer to the same settings, which must outlive them.
#pragma once

#include <chrono>
#include <cstdint>
#include <functional>
#include <optional>
#include <string>

#include "foundation/logging/log_collation.h"
#include "foundation/logging/log_level.h"
#include "system/remote_log/log_fields.h"

namespace vorn {

struct LogstashLoggerSettings {
  // The endpoint.
  std::string host;
  uint16_t port = 0;
  uint16_t tlsPort = 443;  // the connection has TLS when `port` is this one
  std::string trustStore;  // a PEM file with the roots that TLS trusts; empty: the system's

  // What is sent.
  LogLevel minErrorLevel = LogLevel::Error;  // on channels without a minimum of their own
  int32_t minErrorCode = 1;  // from this code on a message is sent whatever its level; -1: never
  size_t maxFieldLength = 32'500;           // [UTF-16 units] longer texts are cut
  bool autoExtractExtraParameters = false;  // "name=value" in a message becomes a field
  std::function<void(LogFields&)> extraFieldsPopulator;  // adds the application's own fields

  // The recent log lines that go along: so many of each level, else the last `logHistoryLength`.
  std::optional<CollaterConfig> collaterConfig = CollaterConfig{};
  int32_t logHistoryLength = 0;

  // The connection.
  int64_t maxOfflineStorageBytes = 4 << 20;  // once more than this waits, records are dropped
  std::chrono::milliseconds initialReconnectDelay = std::chrono::seconds(10);
  std::chrono::milliseconds maximumReconnectDelay = std::chrono::minutes(3);
  float reconnectDelayIncrease = 1.25f;
  std::chrono::milliseconds logSendInterval{100};            // pause after each record
  std::chrono::milliseconds logSendWaitBeforeClosing{3000};  // for one more record
};

}  // namespace vorn

// The scene's service that sends errors to the app config's log collector, with what the game knows
// of their circumstances. Where none is named, nothing leaves the device.
#pragma once

#include <cstdint>
#include <memory>
#include <string>

#include "foundation/logging/log_ring.h"
#include "system/remote_log/logstash_logger_settings.h"

namespace vorn {

class VornLogging {
 public:
  VornLogging();
  ~VornLogging();

  // A program gives this to its log from the start, when no other thread logs yet. It passes
  // messages on between Init and the scene's end.
  static ILogHandler& Relay();

  void Init();  // once the player has consented
  // To be set before that: where a collector on this machine listens. Any other has TLS, on 443.
  uint16_t localCollectorPort = 9999;

  void SetLastBattleId(const std::string& battleId);  // an empty one is ignored
  int32_t LastErrorCode() const;                      // of the last message that was sent

 private:
  struct Loggers;

  void AddLogstashExtraFields(LogFields& fields) const;

  std::string lastBattleId_;
  std::unique_ptr<Loggers> loggers_;
};

}  // namespace vorn

#include "system/logging/engine_log.h"

#include <gtest/gtest.h>

#include "foundation/logging/captured_log.h"
#include "system/logging/mavel_log_handler.h"

namespace vorn {
namespace {

using Lines = std::vector<std::string>;

TEST(EngineLog, ReachesTheLoggerOnceHoweverOftenTheHandlerIsInstalled) {
  const CapturedLog log;
  MavelLogHandler::Install();
  MavelLogHandler::Install();
  WriteEngineLog(EngineLogType::Log, "loaded");
  WriteEngineLog(EngineLogType::Warning, "slow");
  WriteEngineLog(EngineLogType::Exception, "broken", "at A\nat B");
  WriteEngineLog(EngineLogType::Assert, "not so");
  SetEngineLogReceiver(nullptr);

  EXPECT_EQ(log.Lines(),
            (Lines{"Info: loaded", "Warn: slow", "Error: broken\nat A\nat B", "Error: not so"}));
  EXPECT_EQ(Logger::Ring().GetLogLine(2)->errorCode, GetStableMessageHash("at A\nat B"));
  EXPECT_GE(Logger::Ring().GetLogLine(3)->errorCode, 900'000'000);
}

}  // namespace
}  // namespace vorn

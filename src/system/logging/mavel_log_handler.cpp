#include "system/logging/mavel_log_handler.h"

#include "foundation/logging/log_entry.h"
#include "foundation/logging/logger.h"
#include "system/logging/engine_log.h"

namespace vorn::MavelLogHandler {
namespace {

void Receive(EngineLogType type, std::string_view message, std::string_view stackTrace) {
  switch (type) {
    case EngineLogType::Log:
      Logger::Info(message);
      return;
    case EngineLogType::Warning:
      Logger::Warn(message);
      return;
    case EngineLogType::Error:
    case EngineLogType::Assert:
    case EngineLogType::Exception:
      if (stackTrace.empty()) {
        Logger::Error(0, message);
      } else {
        CharArray text;
        text.Write(message).Write('\n').Write(stackTrace);
        Logger::Error(GetStableMessageHash(stackTrace), text);
      }
      return;
  }
}

}  // namespace

void Install() {
  SetEngineLogReceiver(&Receive);
}

}  // namespace vorn::MavelLogHandler

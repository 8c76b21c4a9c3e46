#include "system/logging/engine_log.h"

#include <atomic>
#include <cstdio>
#include <string>

namespace vorn {
namespace {

void PrintToStandardError(EngineLogType, std::string_view message, std::string_view stackTrace) {
  std::string text(message);
  text += '\n';
  if (!stackTrace.empty()) text.append(stackTrace) += '\n';
  std::fwrite(text.data(), 1, text.size(), stderr);
}

std::atomic<EngineLogReceiver> currentReceiver = &PrintToStandardError;

}  // namespace

void WriteEngineLog(EngineLogType type, std::string_view message, std::string_view stackTrace) {
  currentReceiver.load()(type, message, stackTrace);
}

void SetEngineLogReceiver(EngineLogReceiver receiver) {
  currentReceiver = receiver ? receiver : &PrintToStandardError;
}

}  // namespace vorn

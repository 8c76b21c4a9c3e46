// The engine's own log: what the engine reports itself, and what the game says to it directly.
#pragma once

#include <string_view>

namespace vorn {

enum class EngineLogType { Error, Assert, Warning, Log, Exception };

// From any thread. `stackTrace` may be empty.
void WriteEngineLog(EngineLogType type, std::string_view message, std::string_view stackTrace = {});

// Called for every message, on the thread that wrote it.
using EngineLogReceiver = void (*)(EngineLogType type, std::string_view message,
                                   std::string_view stackTrace);

// There is one receiver. With none, as at first, messages go to the standard error.
void SetEngineLogReceiver(EngineLogReceiver receiver);

}  // namespace vorn

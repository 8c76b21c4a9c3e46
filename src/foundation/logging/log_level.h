// How serious a log message is.
#pragma once

#include <cstdint>
#include <string_view>

namespace vorn {

// Ranks messages by rising severity; handlers compare the levels and CollateCountedMessages uses
// them as array indexes, so they must stay in order from 0.
enum class LogLevel : int32_t { Debug, Info, Log, Warn, Error };

constexpr std::string_view Name(LogLevel level) {
  switch (level) {
    case LogLevel::Debug:
      return "Debug";
    case LogLevel::Info:
      return "Info";
    case LogLevel::Log:
      return "Log";
    case LogLevel::Warn:
      return "Warn";
    case LogLevel::Error:
      return "Error";
  }
  // Reached only by a value outside the enum; WritePart then writes its number.
  return {};
}

}  // namespace vorn

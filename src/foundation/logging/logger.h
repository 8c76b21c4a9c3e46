// The way to log, from any thread:
//
//   Logger::InfoCh(LogChannels::TileWorld, "placed", entity.id, "at", position);
//   Logger::ErrorCh(LogChannels::Config, 20, "no template", id);
//
// The parts are joined by single blanks; log_part.h tells what can be one. Every message is stored
// in the current ring and handed to its handlers, which decide what they show or send. An error
// code of 0 lets the ring make one. To compose a message by hand, write it into a CharArray and
// pass that.
#pragma once

#include <initializer_list>
#include <memory>
#include <string_view>
#include <vector>

#include "foundation/logging/log_channels.h"
#include "foundation/logging/log_level.h"
#include "foundation/logging/log_part.h"

namespace vorn {

class ILogHandler;
class LogRing;

class Logger {
 public:
  template <class... Parts>
  static void Debug(const Parts&... parts) {
    Write(LogLevel::Debug, {}, 0, {parts...});
  }
  template <class... Parts>
  static void DebugCh(std::string_view channel, const Parts&... parts) {
    Write(LogLevel::Debug, channel, 0, {parts...});
  }
  template <class... Parts>
  static void Info(const Parts&... parts) {
    Write(LogLevel::Info, {}, 0, {parts...});
  }
  template <class... Parts>
  static void InfoCh(std::string_view channel, const Parts&... parts) {
    Write(LogLevel::Info, channel, 0, {parts...});
  }
  template <class... Parts>
  static void Log(const Parts&... parts) {
    Write(LogLevel::Log, {}, 0, {parts...});
  }
  template <class... Parts>
  static void LogCh(std::string_view channel, const Parts&... parts) {
    Write(LogLevel::Log, channel, 0, {parts...});
  }
  template <class... Parts>
  static void Warn(const Parts&... parts) {
    Write(LogLevel::Warn, {}, 0, {parts...});
  }
  template <class... Parts>
  static void WarnCh(std::string_view channel, const Parts&... parts) {
    Write(LogLevel::Warn, channel, 0, {parts...});
  }
  template <class... Parts>
  static void Error(int32_t errorCode, const Parts&... parts) {
    Write(LogLevel::Error, {}, errorCode, {parts...});
  }
  template <class... Parts>
  static void ErrorCh(std::string_view channel, int32_t errorCode, const Parts&... parts) {
    Write(LogLevel::Error, channel, errorCode, {parts...});
  }

  static void Write(LogLevel level, std::string_view channel, int32_t errorCode,
                    std::initializer_list<LogPart> parts);

  // Until this is called, a small ring prints to the console. Its messages are not carried over.
  // Call it (or SetRing) before other threads log; the handlers must outlive their ring.
  static void Init(std::vector<ILogHandler*> handlers);

  static LogRing& Ring();

  // Gives back the ring so far, for whoever wants to put it in place again.
  static std::unique_ptr<LogRing> SetRing(std::unique_ptr<LogRing> ring);

  static void Clear();
};

}  // namespace vorn

/*
 * Joins the parts of a message into a LogEntry and hands it to the current ring of the process.
 * That ring is made on first use with a console handler, so logging works before Init, which puts
 * another ring in its place. A reference from Ring() is good only until that ring is destroyed.
 */
#include "foundation/logging/logger.h"

#include <utility>

#include "foundation/logging/console_logger.h"
#include "foundation/logging/log_ring.h"

namespace vorn {
namespace {

struct Current {
  // Stands before ring, whose initial value takes its address and calls its Init.
  ConsoleLogger console;
  std::unique_ptr<LogRing> ring = std::make_unique<LogRing>(std::vector<ILogHandler*>{&console}, 8);
};

std::unique_ptr<LogRing>& CurrentRing() {
  static auto* const current = new Current;  // never deleted: destructors of statics may log
  return current->ring;
}

}  // namespace

void Logger::Write(LogLevel level, std::string_view channel, int32_t errorCode,
                   std::initializer_list<LogPart> parts) {
  LogEntry entry;
  entry.level = level;
  entry.channel = channel;
  entry.errorCode = errorCode;
  for (const LogPart& part : parts) {
    if (&part != parts.begin()) entry.message.Write(' ');
    part.WriteTo(entry.message);
  }
  Ring().AddLogEntry(entry);
}

void Logger::Init(std::vector<ILogHandler*> handlers) {
  // The new ring is built first, so its handlers get Init before the old ring ends here and calls
  // Destroy on its own.
  SetRing(std::make_unique<LogRing>(std::move(handlers)));
}

LogRing& Logger::Ring() {
  return *CurrentRing();
}

// The caller gets the old ring and decides when it ends. The new one must not be null, as Ring()
// dereferences it.
std::unique_ptr<LogRing> Logger::SetRing(std::unique_ptr<LogRing> ring) {
  return std::exchange(CurrentRing(), std::move(ring));
}

void Logger::Clear() {
  Ring().Clear();
}

}  // namespace vorn

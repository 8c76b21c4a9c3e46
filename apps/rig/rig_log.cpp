/*
 * Replaces the process's log ring with one that feeds this object and the usual relay, and puts
 * the former ring back at the end. Entries become lines of text, and the serious ones are also
 * kept as problems until they are taken.
 */
#include "rig/rig_log.h"

#include <fmt/format.h>

#include <algorithm>
#include <utility>

#include "foundation/logging/logger.h"
#include "gateway/game/served_player.h"
#include "session/diagnostics/vorn_logging.h"

namespace vorn {

// formerRing_ is declared last, so the mutex and both lists exist before the first entry can
// arrive.
RigLog::RigLog()
    : formerRing_(Logger::SetRing(
          std::make_unique<LogRing>(std::vector<ILogHandler*>{this, &VornLogging::Relay()}))) {}

RigLog::~RigLog() {
  Logger::SetRing(std::move(formerRing_));
}

void RigLog::HandleLog(int64_t, const LogEntry& entry) {
  std::string line = fmt::format("{}{}{}: {}", Name(entry.level), entry.channel.empty() ? "" : " ",
                                 entry.channel, entry.message.View());
  // On the kGameLog channel a warning is already a problem, elsewhere only an error.
  const LogLevel problemFrom = entry.channel == kGameLog ? LogLevel::Warn : LogLevel::Error;
  // Taken after the formatting, to hold up other threads only briefly.
  const std::lock_guard lock(mutex_);
  if (entry.level >= problemFrom) problems_.push_back(line);
  lines_.push_back(std::move(line));
}

std::vector<std::string> RigLog::Lines() const {
  const std::lock_guard lock(mutex_);
  return lines_;
}

size_t RigLog::Count(std::string_view part) const {
  const std::lock_guard lock(mutex_);
  return std::ranges::count_if(
      lines_, [&](const std::string& line) { return line.find(part) != std::string::npos; });
}

std::vector<std::string> RigLog::TakeProblems() {
  const std::lock_guard lock(mutex_);
  return std::exchange(problems_, {});
}

}  // namespace vorn

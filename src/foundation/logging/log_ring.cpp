/*
 * Keeps the latest entries in a fixed set of slots and passes what is logged to the handlers.
 * AddLogEntry completes the entry, stores it under the lock and calls the handlers after letting
 * go of it, while GetLogLine checks the index and copies the entry out under the same lock.
 * EarliestIndex and Holds take no lock themselves, so their callers must hold mutex_.
 */
#include "foundation/logging/log_ring.h"

#include <algorithm>
#include <utility>

namespace vorn {

// There is at least one slot, since SlotOf divides by their number.
LogRing::LogRing(std::vector<ILogHandler*> handlers, size_t length)
    : handlers_(std::move(handlers)), circularLog_(std::max<size_t>(length, 1)) {
  for (ILogHandler* handler : handlers_) handler->Init();
}

LogRing::~LogRing() {
  for (ILogHandler* handler : handlers_) handler->Destroy();
}

void LogRing::AddLogEntry(LogEntry& entry) {
  entry.timestamp = std::chrono::system_clock::now();
  if (entry.level == LogLevel::Error) {
    if (CaptureStack) entry.stackTrace = CaptureStack();
    // The code must be set before the entry is compared with the newest one, because IsDuplicateOf
    // looks at it too.
    if (entry.errorCode == 0) entry.errorCode = entry.GetErrorHashCode();
  }

  int64_t index;
  {
    const std::lock_guard lock(mutex_);
    if (latestIndex_ >= 0 && entry.IsDuplicateOf(circularLog_[SlotOf(latestIndex_)])) {
      // A repeat keeps the index, so its slot is overwritten with the newer time and the raised
      // count.
      entry.repetitions = circularLog_[SlotOf(latestIndex_)].repetitions + 1;
    } else {
      ++latestIndex_;
    }
    index = latestIndex_;
    circularLog_[SlotOf(index)] = entry;
  }
  // Outside the lock, because a handler may log, and one thread must not lock a std::mutex twice.
  for (ILogHandler* handler : handlers_) handler->HandleLog(index, entry);
}

int64_t LogRing::GetLatestIndex() const {
  const std::lock_guard lock(mutex_);
  return latestIndex_;
}

int64_t LogRing::GetEarliestIndex() const {
  const std::lock_guard lock(mutex_);
  return EarliestIndex();
}

bool LogRing::HaveLogEntry(int64_t index) const {
  const std::lock_guard lock(mutex_);
  return Holds(index);
}

std::optional<LogEntry> LogRing::GetLogLine(int64_t index) const {
  const std::lock_guard lock(mutex_);
  if (!Holds(index)) return std::nullopt;
  return circularLog_[SlotOf(index)];
}

void LogRing::Clear() {
  const std::lock_guard lock(mutex_);
  // The slots keep their old entries; the index alone puts them out of reach.
  latestIndex_ = -1;
}

int64_t LogRing::EarliestIndex() const {
  if (latestIndex_ < 0) return -1;
  // With 8 slots and latest index 9 the earliest is 9 + 1 - 8 = 2.
  return std::max<int64_t>(0, latestIndex_ + 1 - static_cast<int64_t>(circularLog_.size()));
}

bool LogRing::Holds(int64_t index) const {
  // The test against 0 matters in an empty ring, where both ends are -1 and index -1 would pass.
  return index >= 0 && index >= EarliestIndex() && index <= latestIndex_;
}

}  // namespace vorn

// The latest log messages of the process. Entries are numbered 0, 1, 2, ... as they come; a ring of
// N slots holds the last N. Any thread may log and read.
#pragma once

#include <cstdint>
#include <mutex>
#include <optional>
#include <vector>

#include "foundation/logging/log_entry.h"

namespace vorn {

// Shows, sends or keeps log messages.
class ILogHandler {
 public:
  virtual ~ILogHandler() = default;
  virtual void Init() {}     // a ring has taken the handler
  virtual void Destroy() {}  // that ring ends

  // Called on the thread that logged, for every new entry and again, with the same index, whenever
  // the newest one is repeated. `entry` is valid during the call; copy it to keep it. May log.
  virtual void HandleLog(int64_t entryIndex, const LogEntry& entry) = 0;
};

class LogRing {
 public:
  // The handlers are called in this order and must outlive the ring.
  explicit LogRing(std::vector<ILogHandler*> handlers, size_t length = 1024);
  ~LogRing();
  LogRing(const LogRing&) = delete;
  LogRing& operator=(const LogRing&) = delete;

  // Completes the entry (its time; of an error the call stack and, where it is 0, the code), stores
  // it and calls the handlers. A repeat of the newest entry takes its place and counts on.
  void AddLogEntry(LogEntry& entry);

  size_t CircularLogLength() const { return circularLog_.size(); }
  int64_t GetLatestIndex() const;    // -1 while the ring is empty
  int64_t GetEarliestIndex() const;  // -1 while the ring is empty
  bool HaveLogEntry(int64_t index) const;
  std::optional<LogEntry> GetLogLine(int64_t index) const;  // none when the ring does not hold it

  // Forgets the entries; the next one has index 0 again. The handlers are not told.
  void Clear();

 private:
  size_t SlotOf(int64_t index) const { return static_cast<size_t>(index) % circularLog_.size(); }
  int64_t EarliestIndex() const;
  bool Holds(int64_t index) const;

  const std::vector<ILogHandler*> handlers_;
  mutable std::mutex mutex_;  // guards what follows
  std::vector<LogEntry> circularLog_;
  int64_t latestIndex_ = -1;
};

}  // namespace vorn

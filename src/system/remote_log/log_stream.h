// Writes finished record lines to the remote log endpoint, from a thread of its own. One connection
// carries all that comes while it is open.
#pragma once

#include <atomic>
#include <cstdint>
#include <functional>
#include <mutex>
#include <optional>
#include <string>
#include <string_view>
#include <thread>

#include "system/network/client_stream.h"
#include "system/remote_log/logstash_logger_settings.h"
#include "system/threads/waiting_queue.h"

namespace vorn {

class LogStream {
 public:
  struct Record {
    std::string key;  // whatever the sender knows it by
    std::string line;
  };

  // `sent` is called after each written record, `report` with what happens on the connection, both
  // on the stream's thread.
  LogStream(const LogstashLoggerSettings& settings, std::function<void(const Record&)> sent,
            std::function<void(std::string_view)> report);
  // Ends at once. What still waits is dropped.
  ~LogStream();

  // From any thread; never waits for the network.
  void Send(Record record);

  // More waits than the settings allow.
  bool IsFull() const { return waitingBytes_ > settings_.maxOfflineStorageBytes; }

 private:
  void Run();
  bool Secure();
  void WriteRecords(std::optional<Record>& record);
  std::optional<Record> Taken(std::optional<Record> record);

  const LogstashLoggerSettings& settings_;
  const std::function<void(const Record&)> sent_;
  const std::function<void(std::string_view)> report_;
  WaitingQueue<Record> queue_;
  std::atomic<int64_t> waitingBytes_ = 0;
  ClientStream connection_;
  std::atomic<bool> isRunning_ = false;
  std::mutex threadMutex_;  // guards `thread_`
  std::thread thread_;
};

}  // namespace vorn

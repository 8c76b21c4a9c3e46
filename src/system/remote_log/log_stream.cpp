#include "system/remote_log/log_stream.h"

#include <algorithm>

#include "foundation/logging/logger.h"

namespace vorn {

LogStream::LogStream(const LogstashLoggerSettings& settings,
                     std::function<void(const Record&)> sent,
                     std::function<void(std::string_view)> report)
    : settings_(settings), sent_(std::move(sent)), report_(std::move(report)) {}

LogStream::~LogStream() {
  queue_.Close();
  connection_.Interrupt();
  const std::lock_guard lock(threadMutex_);
  if (thread_.joinable()) thread_.join();
}

void LogStream::Send(Record record) {
  waitingBytes_ += static_cast<int64_t>(record.line.size());
  queue_.Push(std::move(record));
  if (isRunning_.exchange(true)) return;
  {
    const std::lock_guard lock(threadMutex_);
    if (thread_.joinable()) thread_.join();
    try {
      thread_ = std::thread([this] { Run(); });
    } catch (const std::system_error& failure) {
      isRunning_ = false;
      report_(failure.what());
      return;
    }
  }
  // Where this very line becomes a record, it comes back here and finds the thread running.
  Logger::InfoCh("logstash", "Starting logstash sender thread");
}

void LogStream::Run() {
  std::chrono::milliseconds pause = settings_.initialReconnectDelay;
  std::optional<Record> record;
  for (;;) {
    if (!record) record = Taken(queue_.PopWithin(std::chrono::seconds(0)));
    if (!record) {
      report_("Sleeping until something happens");
      record = Taken(queue_.Pop());
      report_("Woke up");
      if (!record) return;
    }
    try {
      connection_.Connect(settings_.host, settings_.port);
      if (settings_.port == settings_.tlsPort && !Secure()) {
        isRunning_ = false;
        return;
      }
      WriteRecords(record);
      connection_.Close();
    } catch (const SocketError& failure) {
      report_(std::string("Socket error ") + failure.what());
      record.reset();
    } catch (const std::exception& failure) {
      report_(std::string("Failed to send logstash stream: ") + failure.what());
      record.reset();
    }
    if (queue_.ClosedWithin(pause)) return;
    pause = std::min(settings_.maximumReconnectDelay,
                     std::chrono::duration_cast<std::chrono::milliseconds>(
                         pause * settings_.reconnectDelayIncrease));
  }
}

// Without a secure connection there is no point in trying again until something new is sent.
bool LogStream::Secure() {
  try {
    connection_.StartTls(settings_.host, settings_.trustStore);
    return true;
  } catch (const std::exception& failure) {
    const bool isEnding = queue_.ClosedWithin(std::chrono::seconds(0));
    if (!isEnding) Logger::Warn("SSL failed with exception", failure);
    return false;
  }
}

// Writes `record` and what follows it. A record is left when the peer has hung up before it.
void LogStream::WriteRecords(std::optional<Record>& record) {
  do {
    connection_.Write(record->line);
    sent_(*record);
    record.reset();
    if (queue_.ClosedWithin(settings_.logSendInterval)) return;
    record = Taken(queue_.PopWithin(settings_.logSendWaitBeforeClosing));
  } while (record && connection_.IsOpen());
}

std::optional<LogStream::Record> LogStream::Taken(std::optional<Record> record) {
  if (record) waitingBytes_ -= static_cast<int64_t>(record->line.size());
  return record;
}

}  // namespace vorn

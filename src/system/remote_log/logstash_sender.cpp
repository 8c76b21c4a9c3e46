/*
 * Turns each log message into a JSON line, saves it in a file of its own and then queues it on the
 * stream, whose callback deletes the file once the record is sent. The constructor queues what is
 * still in the spool, so a record left unsent when the program ended gets another chance.
 * StreamingLogstashSender does without files, and drops messages silently while its stream is
 * full.
 */
#include "system/remote_log/logstash_sender.h"

#include <fmt/format.h>

#include <algorithm>
#include <cstdio>

#include "foundation/time/device_clock.h"
#include "system/remote_log/date_text.h"
#include "system/remote_log/record_line.h"

namespace vorn {
namespace {

// The sender's own messages must not go through the logger, which would send them.
void SystemLog(std::string_view text) {
  const std::string line =
      fmt::format("{}\tLogstashSender\t{}\n", UtcDateText(DeviceClock::Now()), text);
  std::fwrite(line.data(), 1, line.size(), stdout);
}

}  // namespace

// The callback uses spool_, which is declared before stream_ and so is built earlier and destroyed
// later. A run that starts one second after another counts from a key 10'000'000 higher.
LogstashSender::LogstashSender(const LogstashLoggerSettings& settings, Folder spool)
    : settings_(settings),
      spool_(std::move(spool)),
      // Further than an earlier run can have counted: its files must not be overwritten.
      nextKeyNumber_(DateTimeToUnixMs(DeviceClock::Now()) * 10'000),
      stream_(
          settings,
          [this](const LogStream::Record& record) {
            spool_.Delete(record.key);
            SystemLog(fmt::format("Sent {} bytes to logstash, deleted log {}", record.line.size(),
                                  record.key));
          },
          &SystemLog) {
  try {
    for (std::string& key : spool_.Names()) {
      if (stream_.IsFull()) break;  // the rest waits for a later run
      // Anything else is a file whose writing was cut short.
      if (!std::all_of(key.begin(), key.end(), [](char c) { return c >= '0' && c <= '9'; }))
        continue;
      if (auto line = spool_.Read(key); line && !line->empty()) {
        // It keeps its old key, so that the callback deletes the file it was read from.
        stream_.Send({std::move(key), std::move(*line)});
      }
    }
  } catch (const std::exception& failure) {
    SystemLog(fmt::format("Failed to read stored logs: {}", failure.what()));
  }
}

void LogstashSender::Send(std::string_view message, LogFields fields) {
  if (stream_.IsFull()) {
    SystemLog("Dropping message. Offline storage full");
    return;
  }
  // The atomic increment gives callers on different threads different keys.
  LogStream::Record record{std::to_string(nextKeyNumber_++),
                           MakeRecordLine(message, std::move(fields), settings_.maxFieldLength)};
  try {
    // Stored before it is queued: otherwise the callback could try to delete the file before it
    // exists, and a later run would send the record again.
    spool_.Write(record.key, record.line);
  } catch (const std::exception& failure) {
    SystemLog(fmt::format("Dropping message. Failed to store it: {}", failure.what()));
    return;
  }
  SystemLog(fmt::format("Queuing {} bytes to logstash. Saved at {}", record.line.size(),
                        spool_.PathOf(record.key).string()));
  stream_.Send(std::move(record));
}

StreamingLogstashSender::StreamingLogstashSender(const LogstashLoggerSettings& settings)
    : settings_(settings),
      stream_(
          settings, [](const auto&) {}, [](std::string_view) {}) {}

void StreamingLogstashSender::Send(std::string_view message, LogFields fields) {
  if (stream_.IsFull()) return;
  stream_.Send({{}, MakeRecordLine(message, std::move(fields), settings_.maxFieldLength)});
}

}  // namespace vorn

#include "system/remote_log/logstash_logger.h"

#include <cxxabi.h>

#include <utility>

#include "foundation/logging/log_collation.h"
#include "foundation/logging/logger.h"
#include "foundation/time/device_clock.h"
#include "system/logging/call_stack.h"
#include "system/remote_log/date_text.h"
#include "system/remote_log/message_parameters.h"

namespace vorn {
namespace {

// Set while its object lives.
class Flag {
 public:
  explicit Flag(bool& flag) : flag_(flag) { flag_ = true; }
  ~Flag() { flag_ = false; }

 private:
  bool& flag_;
};

std::string TypeName(const std::exception_ptr& exception) {
  try {
    std::rethrow_exception(exception);
  } catch (...) {
    return Demangled(abi::__cxa_current_exception_type()->name());
  }
}

}  // namespace

LogstashLogger::LogstashLogger(const LogstashLoggerSettings& settings,
                               DefaultSenderStrategy& strategy,
                               std::unique_ptr<ILogstashSender> sender)
    : settings_(settings), strategy_(strategy), sender_(std::move(sender)) {
  if (!instance) instance = this;
}

LogstashLogger::~LogstashLogger() {
  if (instance == this) instance = nullptr;
}

void LogstashLogger::HandleLog(int64_t entryIndex, const LogEntry& entry) {
  if (MustWait()) {
    Later([this, entryIndex, entry] { HandleLog(entryIndex, entry); });
    return;
  }
  const Flag building(isBuilding_);
  if (!strategy_.ShouldSendLog(settings_, entry) || IsUnsentRepeat(entry)) return;

  LogFields fields;
  fields["channel"] = entry.channel.empty() ? LogFields() : LogFields(entry.channel);
  fields["level"] = Name(entry.level);
  if (timesInARow_ > 1) fields["repetitions"] = timesInARow_;
  if (!entry.stackTrace.empty()) {
    CharArray stack;
    WriteText(stack, entry.stackTrace);
    fields["stackTrace"] = stack.View();
  }
  if (entry.exception) fields["exceptionType"] = TypeName(entry.exception);
  if (settings_.autoExtractExtraParameters) ExtractExtraParameters(fields, entry.message.View());

  const bool hasCode = entry.errorCode != 0 || entry.level == LogLevel::Error;
  Send(entry.message.View(), std::move(fields),
       hasCode ? std::optional(entry.errorCode) : std::nullopt);
}

void LogstashLogger::SendWithStandardFields(std::string_view message, LogFields fields,
                                            std::optional<int32_t> errorCode) {
  if (MustWait()) {
    Later([this, text = std::string(message), fields = std::move(fields), errorCode] {
      SendWithStandardFields(text, fields, errorCode);
    });
    return;
  }
  const Flag building(isBuilding_);
  Send(message, std::move(fields), errorCode);
}

void LogstashLogger::Service() {
  std::vector<std::function<void()>> work;
  {
    const std::lock_guard lock(waitingMutex_);
    work.swap(waiting_);
  }
  for (const auto& task : work) task();
}

bool LogstashLogger::MustWait() const {
  return std::this_thread::get_id() != mainThread_ || isBuilding_;
}

void LogstashLogger::Later(std::function<void()> work) {
  const std::lock_guard lock(waitingMutex_);
  waiting_.push_back(std::move(work));
}

bool LogstashLogger::IsUnsentRepeat(const LogEntry& entry) {
  if (previous_ && entry.IsDuplicateOf(*previous_)) {
    if (++timesInARow_ != resendAt_) return true;
  } else {
    previous_ = entry;
    timesInARow_ = 1;
  }
  resendAt_ = timesInARow_ * 10;
  return false;
}

void LogstashLogger::Send(std::string_view message, LogFields fields,
                          std::optional<int32_t> errorCode) {
  const DateTime now = DeviceClock::Now();
  fields["clientDate"] = LocalDateText(now);
  fields["clientUtcDate"] = UtcDateText(now);
  if (errorCode) fields["errorCode"] = std::to_string(*errorCode);
  if (settings_.extraFieldsPopulator) {
    try {
      settings_.extraFieldsPopulator(fields);
    } catch (const std::exception& failure) {  // no reason to lose the record
      fields["extraFields"] = std::string("ERROR: ") + failure.what();
    }
  }
  fields.erase("pelno");  // the device's login token: the log may travel in the clear

  std::string recentLines;
  if (settings_.collaterConfig) {
    CollateCountedMessages(recentLines, Logger::Ring(), *settings_.collaterConfig);
  } else if (settings_.logHistoryLength > 0) {
    CollateLatestMessagesTo(recentLines, Logger::Ring(), settings_.logHistoryLength);
  }
  if (settings_.collaterConfig || settings_.logHistoryLength > 0) {
    fields["previousLogMessages"] = std::move(recentLines);
  }
  sender_->Send(message, std::move(fields));
}

}  // namespace vorn

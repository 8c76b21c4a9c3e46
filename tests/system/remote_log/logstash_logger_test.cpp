#include "system/remote_log/logstash_logger.h"

#include <gtest/gtest.h>

#include <stdexcept>

#include "foundation/logging/captured_log.h"

namespace vorn {
namespace {

struct SentRecord {
  std::string message;
  LogFields fields;
};

class LogstashLoggerTest : public testing::Test {
 protected:
  struct Sender : ILogstashSender {
    explicit Sender(std::vector<SentRecord>& list) : sent(list) {}
    void Send(std::string_view message, LogFields fields) override {
      sent.push_back({std::string(message), std::move(fields)});
    }
    std::vector<SentRecord>& sent;
  };

  LogstashLoggerTest() { settings_.collaterConfig.reset(); }

  std::vector<std::string> SentMessages() const {
    std::vector<std::string> messages;
    for (const SentRecord& record : sent_) messages.push_back(record.message);
    return messages;
  }

  std::vector<SentRecord> sent_;
  LogstashLoggerSettings settings_;
  DefaultSenderStrategy strategy_;
  LogstashLogger logger_{settings_, strategy_, std::make_unique<Sender>(sent_)};
  const CapturedLog log_{{&logger_}};
};

using Messages = std::vector<std::string>;

TEST_F(LogstashLoggerTest, SendsByLevelCodeAndChannel) {
  strategy_.SetChannelMinSendLevel("Health", LogLevel::Log);
  strategy_.SetChannelMinSendLevel("quiet", LogLevel::Error);
  settings_.minErrorLevel = LogLevel::Warn;
  Logger::Log("no");
  Logger::Warn("level");
  Logger::LogCh("Health", "channel");
  Logger::InfoCh("Health", "no");
  Logger::LogCh("health", "no");
  Logger::WarnCh("quiet", "no");
  Logger::Write(LogLevel::Info, "quiet", 5, {"code"});
  settings_.minErrorCode = -1;
  Logger::Write(LogLevel::Info, "quiet", 5, {"no code"});
  EXPECT_EQ(SentMessages(), (Messages{"level", "channel", "code"}));
}

TEST_F(LogstashLoggerTest, DescribesTheMessage) {
  settings_.autoExtractExtraParameters = true;
  settings_.logHistoryLength = 5;
  settings_.extraFieldsPopulator = [](LogFields& fields) {
    fields["environment"] = "test";
    fields["clientDate"] = "today";
    fields["pelno"] = "secret";
  };
  LogEntry entry;
  entry.level = LogLevel::Error;
  entry.channel = "net";
  entry.errorCode = 7;
  entry.exception = std::make_exception_ptr(std::out_of_range("x"));
  entry.stackTrace = {{"a.cpp", 3, 0, "Run", "", 0}};
  entry.message.Write("lost level=9 host=[a b]");
  Logger::Ring().AddLogEntry(entry);

  ASSERT_EQ(sent_.size(), 1u);
  EXPECT_EQ(sent_[0].message, "lost level=9 host=[a b]");
  LogFields& fields = sent_[0].fields;
  EXPECT_EQ(fields["clientUtcDate"].get<std::string>().substr(10, 1), "T");
  EXPECT_NE(fields["previousLogMessages"].get<std::string>().find("E\tNET\tlost"),
            std::string::npos);
  fields["clientUtcDate"] = fields["previousLogMessages"] = "";
  EXPECT_EQ(fields.dump(),
            R"({"channel":"net","level":"Error","stackTrace":"a.cpp:3:\tRun\t\n",)"
            R"("exceptionType":"std::out_of_range","host":"[a b]","clientDate":"today",)"
            R"("clientUtcDate":"","errorCode":"7","environment":"test","previousLogMessages":""})");
}

TEST_F(LogstashLoggerTest, SendsRepeatsEverMoreSeldom) {
  for (int i = 0; i < 150; ++i) Logger::Warn("other", i);  // none of them is sent
  for (int i = 0; i < 150; ++i) Logger::Error(1, "again");
  Logger::Error(1, "new");
  Logger::Error(1, "again");

  EXPECT_EQ(SentMessages(), (Messages{"again", "again", "again", "new", "again"}));
  EXPECT_FALSE(sent_[0].fields.contains("repetitions"));
  EXPECT_EQ(sent_[1].fields["repetitions"], 10);
  EXPECT_EQ(sent_[2].fields["repetitions"], 100);
  EXPECT_FALSE(sent_[4].fields.contains("repetitions"));
}

TEST_F(LogstashLoggerTest, BuildsRecordsOnTheMainThreadOnly) {
  std::thread::id builder;
  settings_.extraFieldsPopulator = [&](LogFields&) { builder = std::this_thread::get_id(); };
  std::thread([] {
    Logger::Error(1, "logged");
    LogstashLogger::Instance()->SendWithStandardFields("direct", {{"purchaseRetry", true}}, 70);
  }).join();
  EXPECT_EQ(SentMessages(), Messages());

  logger_.Service();
  EXPECT_EQ(SentMessages(), (Messages{"logged", "direct"}));
  EXPECT_EQ(sent_[1].fields["purchaseRetry"], true);
  EXPECT_EQ(sent_[1].fields["errorCode"], "70");
  EXPECT_EQ(builder, std::this_thread::get_id());
}

// What the application adds may fail, and may log itself.
TEST_F(LogstashLoggerTest, SendsTheFieldsGatheredSoFar) {
  settings_.extraFieldsPopulator = [](LogFields& fields) {
    fields["environment"] = "test";
    Logger::Error(2, "no profile");
    throw std::runtime_error("no resources");
  };
  Logger::Error(1, "first");
  ASSERT_EQ(SentMessages(), Messages{"first"});
  EXPECT_EQ(sent_[0].fields["environment"], "test");
  EXPECT_EQ(sent_[0].fields["extraFields"], "ERROR: no resources");

  logger_.Service();
  EXPECT_EQ(SentMessages(), (Messages{"first", "no profile"}));
}

}  // namespace
}  // namespace vorn

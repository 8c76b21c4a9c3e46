/*
 * Runs the log senders against real sockets on 127.0.0.1. The servers are a LogServer that hands
 * back the records it got, a bare Listener whose connection stalls, and a Listener that answers
 * with a test certificate. Records that couldn't be delivered are looked up as files in a
 * temporary spool folder. The folder outlives a sender, so a second sender on it can take over
 * what the first one left.
 */
#include "system/remote_log/logstash_sender.h"

#include <gtest/gtest.h>
#include <sys/socket.h>

#include <future>
#include <iostream>
#include <set>

#include "foundation/logging/captured_log.h"
#include "system/files/temporary_folder.h"
#include "system/network/listener.h"
#include "system/network/test_certificate.h"
#include "system/remote_log/log_server.h"
#include "system/remote_log/record_line.h"

namespace vorn {
namespace {

using namespace std::chrono_literals;
using Lines = std::vector<std::string>;

// The senders of these tests wait for nothing but the network.
LogstashLoggerSettings SettingsFor(uint16_t port) {
  LogstashLoggerSettings settings;
  settings.host = "127.0.0.1";
  settings.port = port;
  settings.initialReconnectDelay = 1ms;
  settings.maximumReconnectDelay = 5ms;
  settings.logSendInterval = 0ms;
  return settings;
}

class LogstashSenderTest : public testing::Test {
 protected:
  // The sender tells of its work on the standard output.
  void SetUp() override { testing::internal::CaptureStdout(); }
  // The capture has to be taken back after a passed test too, since gtest allows only one capture
  // of the standard output at a time.
  void TearDown() override {
    const std::string output = testing::internal::GetCapturedStdout();
    if (HasFailure()) std::cout << output;
  }

  const CapturedLog log_;
  TemporaryFolder spool_;
};

TEST_F(LogstashSenderTest, LosesNothingWhenTheServerGoesAwayAndComesBack) {
  LogServer server;
  const LogstashLoggerSettings settings = SettingsFor(server.Port());
  auto sender = std::make_unique<LogstashSender>(settings, spool_);
  sender->Send("online", {{"level", "Error"}, {"repetitions", 10}});
  // Taking this record before the server stops proves that the connection stood, so the stop below
  // really breaks one.
  EXPECT_EQ(server.Next().dump(),
            R"({"@message":"online","@fields":{"level":"Error","repetitions":10}})");

  server.Stop();
  sender->Send("offline 1", {});
  sender->Send("offline 2", {});
  server.Start();
  sender->Send("back", {});
  // Ends the first run at a moment when some records may still be undelivered. Those have to be in
  // the spool by now, or the next run can't know of them.
  sender.reset();

  sender = std::make_unique<LogstashSender>(settings, spool_);  // the next run
  // A set, because either run may deliver a record: order doesn't count, and erasing a name that
  // has already arrived does no harm.
  std::set<std::string> missing = {"offline 1", "offline 2", "back"};
  while (!missing.empty()) {
    const LogFields record = server.Next();
    ASSERT_TRUE(record.is_object()) << *missing.begin();
    missing.erase(record["@message"].get<std::string>());
  }
  sender.reset();
  // A delivered record must leave no file behind, or the next run would send it again.
  EXPECT_EQ(spool_.Names(), Lines());
  // The whole log has to be this one line, though two senders ran, so a warning about the broken
  // connection would fail the test as well.
  EXPECT_EQ(log_.Lines(), Lines({"Info logstash: Starting logstash sender thread"}));
}

TEST_F(LogstashSenderTest, LeavesDamagedFilesAndSendsTheRestInOrder) {
  // Written in descending order, so that sending 2 before 3 can only come from the names and not
  // from the order of writing.
  spool_.Write("103", "{\"@message\":\"3\"}\n");
  spool_.Write("102", "{\"@message\":\"2\"}\n");
  // An empty file and a cut-off record under a suffixed name both sort before the good files.
  // Neither may reach the server or hold up what follows.
  spool_.Write("101", "");
  spool_.Write("100.aB3dE5", "{\"@mess");
  LogServer server;
  const LogstashLoggerSettings settings = SettingsFor(server.Port());
  LogstashSender sender(settings, spool_);
  sender.Send("4", {});
  for (const char* message : {"2", "3", "4"}) EXPECT_EQ(server.Next()["@message"], message);
}

// A server that takes the connection and never reads: the sending thread is stuck.
TEST_F(LogstashSenderTest, DropsRecordsOnceMoreThanTheLimitWaits) {
  const Listener listener;
  LogstashLoggerSettings settings = SettingsFor(listener.Port());
  // The limit is the 17 bytes of the line for "1". With "1" waiting the limit is reached but not
  // passed, so "2" is still taken; then 34 bytes wait, and "3" and "4" are dropped.
  settings.maxOfflineStorageBytes = static_cast<int64_t>(MakeRecordLine("1", {}, 100).size());
  // The sender works and is destroyed on another thread, so the timed wait below notices if Send
  // or the destructor blocks on the stalled connection.
  const auto sends = std::async(std::launch::async, [&] {
    FileDescriptor stuck;  // outlives the sender
    LogstashSender sender(settings, spool_);
    // Far more than the socket buffers are expected to hold, so the sending can't finish while
    // nobody reads.
    sender.Send(std::string(20'000'000, 'x'), {});
    stuck = listener.Accept();
    char byte;
    EXPECT_EQ(::recv(stuck.Get(), &byte, 1, 0), 1);  // that record doesn't wait any more
    for (const char* message : {"1", "2", "3", "4"}) sender.Send(message, {});
  });
  ASSERT_EQ(sends.wait_for(60s), std::future_status::ready) << "the caller waits for the network";

  const Lines stored = spool_.Names();
  // The large record keeps its file because its sending never finished. After it come "1" and "2",
  // in the order of their names.
  ASSERT_EQ(stored.size(), 3u);
  EXPECT_EQ(spool_.Read(stored[1]), "{\"@message\":\"1\"}\n");
  EXPECT_EQ(spool_.Read(stored[2]), "{\"@message\":\"2\"}\n");
}

TEST_F(LogstashSenderTest, KeepsTheRecordWhenTheServerCannotBeTrusted) {
  struct WarningSignal : ILogHandler {
    void HandleLog(int64_t, const LogEntry& entry) override {
      if (entry.level == LogLevel::Warn) warnings.Push(entry.message.ToString());
    }
    // Warnings may come from the sending thread; the queue lets the test wait for one instead of
    // sleeping.
    WaitingQueue<std::string> warnings;
  } signal;
  const CapturedLog log({&signal});

  const TestCertificate certificate("log.test");
  const Listener listener;
  std::thread server([&] { certificate.Echo(listener.Accept().Get()); });
  LogstashLoggerSettings settings = SettingsFor(listener.Port());
  settings.tlsPort = settings.port;
  {
    LogstashSender sender(settings, spool_);
    sender.Send("secret", {});
    const auto warning = signal.warnings.PopWithin(20s);
    ASSERT_TRUE(warning);
    EXPECT_EQ(warning->find("SSL failed with exception "), 0u) << *warning;
  }
  server.join();
  // The refused certificate must not cost the record: it stays in the spool for a later attempt.
  EXPECT_EQ(spool_.Names().size(), 1u);
}

TEST(StreamingLogstashSender, SendsInOrderOnOneConnection) {
  const CapturedLog log;
  LogServer server;
  const LogstashLoggerSettings settings = SettingsFor(server.Port());
  StreamingLogstashSender sender(settings);
  for (int i = 0; i < 100; ++i) sender.Send(std::to_string(i), {});
  for (int i = 0; i < 100; ++i) EXPECT_EQ(server.Next()["@message"], std::to_string(i));
}

}  // namespace
}  // namespace vorn

/*
 * Sends test records to the remote log, each stamped with the local time and a running number, so
 * that a gap or a change of order can be seen where they arrive. If the remote log is off, a local
 * warning takes the place of the record.
 */
#include "devtools/tools/remote_log_tests.h"

#include <fmt/chrono.h>
#include <fmt/format.h>

#include "engine/scene/scene.h"
#include "foundation/logging/logger.h"
#include "foundation/time/device_clock.h"
#include "system/remote_log/logstash_logger.h"

namespace vorn {
namespace {

struct Sequence {
  // Shared by all the tests and counted on from one to the next. A number is used up even if the
  // remote log turns out to be off, since the text is made before it is sent.
  int32_t next = 0;
};

std::string Numbered(std::string_view message) {
  const std::time_t now = DateTimeToUnixMs(DeviceClock::Now()) / 1000;
  return fmt::format("{}{:%Y-%m-%d %H:%M:%S} seq {}", message, fmt::localtime(now),
                     Service<Sequence>().next++);
}

void Send(const std::string& message, LogFields fields = {}) {
  LogstashLogger* log = LogstashLogger::Instance();
  log ? log->SendWithStandardFields(message, std::move(fields))
      : Logger::Warn("The remote log isn't on.");
}

}  // namespace

void SendLogstashTest() {
  Send(Numbered("Test logstash call @ "));
}

void SendLogstashUtf8Tests() {
  Send(Numbered("Test UTF-8 logstash call Testing UTF-8😍 "
                "公式twitterをフォローして、アップデートやキャンペーン情報などを受け取ろう。 @ "),
       {{"test", "\uF602"}});
  for (const std::string_view message :
       {"Test UTF-8 heart eyes 1 😍 ", "Test UTF-8 heart eyes 2 😍 ", "Test UTF-8 g with caron Ǧ ",
        "Test UTF-8 345f 㑟 ", "Test UTF-8 2a7ed \uFFFD "}) {
    Send(Numbered(message));
  }
}

void SendManyLogstashTests() {
  // The upper end is left out, so this gives 1 to 100.
  const int32_t count = Scene::Current().chance.Range(1, 101);
  for (int32_t i = 0; i < count; ++i) SendLogstashTest();
}

void SendLargeLogstashTest() {
  constexpr int kRounds = 500, kLineLength = 64;
  std::string message = Numbered("Test logstash call @ ") + "\n";
  for (int round = 0; round < kRounds; ++round) {
    // A round is 25 lines, 'a' to 'y', of 64 letters and a line break: 25 * 65 = 1625 bytes. 500
    // rounds make 812,500.
    for (char letter = 'a'; letter <= 'y'; ++letter) message.append(kLineLength, letter) += '\n';
  }
  Send(message);
}

}  // namespace vorn

/*
 * Checks how Logger joins parts of many types into one message with single spaces, and where
 * messages go while no test has installed a ring. The types in namespace game stand for a caller's
 * own and are written through functions found beside them.
 */
#include "foundation/logging/logger.h"

#include <gtest/gtest.h>

#include <filesystem>
#include <optional>
#include <stdexcept>

#include "foundation/logging/captured_log.h"

namespace game {

enum class Faction : uint32_t { Lumarch = 1 };
// An empty name makes the logger fall back to the number, as Faction 9 shows below.
std::string Name(Faction faction) {
  return faction == Faction::Lumarch ? "Lumarch" : "";
}

// With no Name function the value is written as a number, and not as the character its uint8_t
// would be.
enum class Plain : uint8_t { Seven = 7 };

struct Entity {
  int id;
};
void WriteText(vorn::CharArray& out, const Entity& entity) {
  out.Write('#').WriteRaw(entity.id);
}

}  // namespace game

namespace vorn {
namespace {

TEST(Logger, JoinsPartsOfEveryKind) {
  CapturedLog log;
  const char* noText = nullptr;
  const game::Entity entity{12345};
  const game::Entity* noEntity = nullptr;
  CharArray composed;
  // Text composed beforehand keeps its commas, whereas a number passed as a part is written
  // without them.
  composed.Write(1234567);

  Logger::InfoCh(LogChannels::UI, "a", 1, noText);
  Logger::Info(std::string("text"), std::string_view("view"), 'c', true, uint8_t{200}, -1234567);
  Logger::Log(0.1f, 2.0, 100000.0f);
  Logger::Debug(game::Faction::Lumarch, game::Faction{9}, game::Plain::Seven, LogLevel::Warn);
  Logger::Warn(entity, &entity, noEntity, std::optional<int>(5), std::optional<int>());
  Logger::WarnCh("logstash", std::vector<int>{1, 2}, composed, std::filesystem::path("a/b"));
  Logger::WarnCh(LogChannels::Config, std::vector<std::string>());
  // The 20 is the error code and does not appear in the message.
  Logger::ErrorCh(LogChannels::Config, 20, std::runtime_error("broken"));

  const std::vector<std::string> expected = {
      "Info UI: a 1 NULL",
      "Info: text view c True 200 -1234567",
      "Log: 0.1 2 100000",
      "Debug: Lumarch 9 7 Warn",
      "Warn: #12345 #12345 NULL 5 NULL",
      "Warn logstash: 1 2 1,234,567 a/b",
      "Warn config: ",
      "Error config: broken",
  };
  EXPECT_EQ(log.Lines(), expected);
}

TEST(Logger, PrintsToTheConsoleUntilSetUp) {
  testing::internal::CaptureStdout();
  testing::internal::CaptureStderr();
  // No CapturedLog is alive here, so the lines reach the console, with warnings on the error
  // stream. Each starts with the time, so only the ends are compared.
  Logger::InfoCh(LogChannels::UI, "ready");
  Logger::Warn("careful");
  EXPECT_TRUE(testing::internal::GetCapturedStdout().ends_with(" I\tUI\tready\n"));
  EXPECT_TRUE(testing::internal::GetCapturedStderr().ends_with(" W\t\tcareful\n"));
}

}  // namespace
}  // namespace vorn

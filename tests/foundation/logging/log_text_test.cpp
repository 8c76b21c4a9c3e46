/*
 * Checks the text made from log entries: the full line, the message hash and the collated reports.
 * Entries go straight into a local ring, so Logger plays no part. Their times differ from run to
 * run and are cut from the reports before comparing.
 */
#include <gtest/gtest.h>

#include <cstdlib>
#include <ctime>

#include "foundation/logging/log_collation.h"
#include "foundation/logging/log_entry.h"

namespace vorn {
namespace {

void Add(LogRing& ring, LogLevel level, std::string_view channel, std::string_view text) {
  LogEntry entry;
  entry.level = level;
  entry.channel = channel;
  entry.message.Write(text);
  ring.AddLogEntry(entry);
}

// The report without the times, which are the 13 bytes before each level letter.
std::string WithoutTimes(const std::string& text) {
  std::string out;
  size_t start = 0;
  while (start < text.size()) {
    // Each line is taken together with its line break, so the text has to end with one.
    const size_t end = text.find('\n', start) + 1;
    const std::string line = text.substr(start, end - start);
    // A time such as 09:15:02.004 and its space take 13 bytes, which puts the level letter at 13
    // and the tab at 14. Headings have no tab there and stay whole.
    out += line.find('\t') == 14 ? line.substr(13) : line;
    start = end;
  }
  return out;
}

TEST(LogEntry, FullLineIsInLocalTime) {
  // POSIX counts the offset westward, so -2 means east, and 07:15 UTC reads 09:15.
  setenv("TZ", "XYZ-2", 1);  // two hours east
  tzset();
  LogEntry entry;
  entry.timestamp = std::chrono::system_clock::time_point(
      std::chrono::milliseconds(((7 * 60 + 15) * 60 + 2) * 1000 + 4));
  entry.level = LogLevel::Info;
  entry.channel = "comms";
  entry.message.Write("ready");
  CharArray line;
  entry.WriteFull(line);
  EXPECT_EQ(line.View(), "09:15:02.004 I\tCOMMS\tready");
  entry.repetitions = 1200;
  line.Clear();
  entry.WriteFull(line);
  EXPECT_EQ(line.View(), "09:15:02.004 I\tCOMMS\t1,200x\tready");
  // The time zone belongs to the whole process, so it is put back for later tests.
  unsetenv("TZ");
  tzset();
}

// The same hash, written as its definition reads.
int32_t HashOfUnits(std::u16string_view units) {
  // Units at even places go into h1 and those at odd places into h2: for odd, h1 takes o and the
  // last d, h2 the first d. Unsigned arithmetic lets the products wrap.
  uint32_t h1 = 5381, h2 = 5381;
  for (size_t i = 0; i < units.size(); i += 2) {
    if (units[i] == 0) break;
    h1 = (h1 * 33) ^ units[i];
    if (i == units.size() - 1 || units[i + 1] == 0) break;
    h2 = (h2 * 33) ^ units[i + 1];
  }
  return static_cast<int32_t>(h1 + h2 * 1566083941u);
}

TEST(StableMessageHash, RunsOverUtf16Units) {
  EXPECT_EQ(GetStableMessageHash(""), HashOfUnits(u""));
  EXPECT_EQ(GetStableMessageHash("odd"), HashOfUnits(u"odd"));
  EXPECT_EQ(GetStableMessageHash("Füße 🤖 even"), HashOfUnits(u"Füße 🤖 even"));
  // The limit counts UTF-16 units, not bytes or characters. Five units come before the robot, so
  // the sixth is the first half of its surrogate pair.
  EXPECT_EQ(GetStableMessageHash("Füße 🤖 even", 6), HashOfUnits(u"Füße \xD83E"));
  // A zero unit ends the hash, although the view goes on for two more letters.
  EXPECT_EQ(GetStableMessageHash(std::string_view("ab\0cd", 5)), HashOfUnits(u"ab"));
}

TEST(Collation, ReportHasItsSections) {
  LogRing ring({}, 16);
  Add(ring, LogLevel::Error, "comms", "lost");
  Add(ring, LogLevel::Warn, "COMMS", "slow");
  Add(ring, LogLevel::Info, "UI", "open");
  // The channel is matched without regard to case, so the timeline holds both comms entries, while
  // its heading keeps the spelling asked for.
  EXPECT_EQ(WithoutTimes(Collate(ring, "hello", "Comms")),
            "hello\n\n"
            "FULL LOG:\n\nE\tCOMMS\tlost\nW\tCOMMS\tslow\nI\tUI\topen\n"
            "\n\nERRORS:\n\nE\tCOMMS\tlost\n"
            "\n\nWARNINGS:\n\nW\tCOMMS\tslow\n"
            "\n\nComms TIMELINE:\n\nE\tCOMMS\tlost\nW\tCOMMS\tslow\n");
  // Without an introduction and a channel, both the opening text and the timeline are left out.
  EXPECT_EQ(Collate(LogRing({}, 4), ""), "FULL LOG:\n\n\n\nERRORS:\n\n\n\nWARNINGS:\n\n");
}

TEST(Collation, LatestMessagesIncludeTheOneBefore) {
  LogRing ring({}, 300);
  for (int i = 0; i < 1000; ++i) Add(ring, LogLevel::Info, "", std::to_string(i));
  std::string text;
  CollateLatestMessagesTo(text, ring, 200);
  // Asking for 200 gives 201 lines, from 799 to 999.
  EXPECT_EQ(std::count(text.begin(), text.end(), '\n'), 201);
  EXPECT_TRUE(WithoutTimes(text).starts_with("I\t\t799\n"));
  EXPECT_TRUE(text.ends_with("\t999\n"));
}

TEST(Collation, CountedMessagesMarkGaps) {
  LogRing ring({}, 16);
  Add(ring, LogLevel::Error, "", "1");
  Add(ring, LogLevel::Info, "", "2");
  Add(ring, LogLevel::Error, "", "3");
  Add(ring, LogLevel::Error, "", "4");
  CollaterConfig maxes;
  // The limit counts from the newest error back, so 3 and 4 stay and 1 is dropped. Info entries
  // are not touched by it.
  maxes.maxError = 2;
  std::string text;
  CollateCountedMessages(text, ring, maxes);
  EXPECT_EQ(WithoutTimes(text), "I\t\t2\nE\t\t3\nE\t\t4\n");

  maxes.maxError = 1;
  text.clear();
  CollateCountedMessages(text, ring, maxes, "--");
  // The gap left by 3 is marked, but the dropped 1 before the first line is not.
  EXPECT_EQ(WithoutTimes(text), "I\t\t2\n--\nE\t\t4\n");
}

}  // namespace
}  // namespace vorn

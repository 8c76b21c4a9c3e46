/*
 * Checks the ring that holds the latest log entries under rising indices. Some tests fill a ring
 * directly, the others install one through CapturedLog and write with Logger. They cover
 * overwriting, folding of repeats, handlers that log themselves, reading while other threads
 * write, and the codes given to errors.
 */
#include "foundation/logging/log_ring.h"

#include <gtest/gtest.h>

#include <atomic>
#include <thread>

#include "foundation/logging/captured_log.h"
#include "foundation/logging/log_entry_reference.h"

namespace vorn {
namespace {

// Writes down each call as index and repetition count, so the order of calls can be compared as
// one string.
struct Recorder : ILogHandler {
  std::string calls;

  void Init() override { calls += "init "; }
  void Destroy() override { calls += "destroy "; }
  void HandleLog(int64_t index, const LogEntry& entry) override {
    calls += std::to_string(index) + ":" + std::to_string(entry.repetitions) + " ";
  }
};

TEST(LogRing, KeepsTheLatestEntries) {
  LogRing ring({}, 8);
  EXPECT_EQ(ring.CircularLogLength(), 8u);
  const auto expectHeld = [&](int64_t earliest, int64_t latest) {
    EXPECT_EQ(ring.GetEarliestIndex(), earliest);
    EXPECT_EQ(ring.GetLatestIndex(), latest);
    for (int64_t index = -2; index < 12; ++index) {
      // An empty ring reports -1 for both ends, so without the first condition index -1 would
      // count as held.
      const bool held = index >= 0 && index >= earliest && index <= latest;
      EXPECT_EQ(ring.HaveLogEntry(index), held) << index;
      const auto entry = ring.GetLogLine(index);
      ASSERT_EQ(entry.has_value(), held) << index;
      if (held) {
        EXPECT_EQ(entry->message.View(), std::to_string(index));
      }
    }
  };
  const auto add = [&](int from, int to) {
    for (int i = from; i <= to; ++i) {
      LogEntry entry;
      // The text is the index the entry will get, which lets expectHeld tell a stale slot from the
      // right one.
      entry.message.Write(i);
      ring.AddLogEntry(entry);
    }
  };

  expectHeld(-1, -1);
  add(0, 2);
  expectHeld(0, 2);
  // Ten entries have now gone into eight slots, so 0 and 1 are overwritten and 2 to 9 remain.
  add(3, 9);
  expectHeld(2, 9);
  ring.Clear();
  expectHeld(-1, -1);
  // Clearing starts the indices again at 0.
  add(0, 0);
  expectHeld(0, 0);
}

TEST(LogRing, CountsRepeatsInOneSlot) {
  // The ring gets plain pointers and still calls Destroy at the end of the block, so the recorders
  // are declared outside it.
  Recorder first, second;
  {
    CapturedLog log({&first, &second});
    Logger::WarnCh("net", "lost");
    Logger::WarnCh("net", "lost");
    Logger::WarnCh("net", "lost");
    // A repeat must match in channel, level, text and error code. The case of the channel alone
    // makes a new entry, as do the next level and the codes 5 and 6.
    Logger::WarnCh("NET", "lost");
    Logger::InfoCh("NET", "lost");
    Logger::Error(5, "lost");
    Logger::Error(6, "lost");
    EXPECT_EQ(Logger::Ring().GetLogLine(0)->repetitions, 3u);
  }
  // Handlers are told of each repeat again, with the same index and a higher count.
  EXPECT_EQ(first.calls, "init 0:1 0:2 0:3 1:1 2:1 3:1 4:1 destroy ");
  EXPECT_EQ(second.calls, first.calls);
}

TEST(LogRing, HandlerMayLogAndKeepsACopy) {
  struct Echo : ILogHandler {
    std::vector<LogEntry> kept;
    void HandleLog(int64_t, const LogEntry& entry) override {
      // Only warnings are echoed, as an echo of the echo would never end. The inner call finishes
      // first, so the echo is kept before its original.
      if (entry.level == LogLevel::Warn) Logger::Info("echo of", entry.message);
      kept.push_back(entry);
    }
  } echo;
  // With a single slot the echo overwrites the entry still being handled. The handler must
  // nevertheless see its original text afterwards.
  CapturedLog log({&echo}, 1);
  Logger::Warn("one");
  Logger::Warn("two");
  ASSERT_EQ(echo.kept.size(), 4u);
  EXPECT_EQ(echo.kept[0].message.View(), "echo of one");
  EXPECT_EQ(echo.kept[1].message.View(), "one");
  EXPECT_EQ(echo.kept[3].message.View(), "two");
}

TEST(LogRing, ReadersNeverSeeTornText) {
  CapturedLog log({}, 4);
  std::atomic<bool> done = false;
  const auto write = [](char letter) {
    // Each message repeats one letter at a changing length, so a mix of two writes shows up as a
    // second letter.
    for (size_t i = 0; i < 20000; ++i) Logger::Info(std::string(1 + i % 400, letter));
  };
  std::thread reader([&] {
    while (!done) {
      const auto entry = Logger::Ring().GetLogLine(Logger::Ring().GetLatestIndex());
      // There may be no entry yet, or the slot may have been overwritten between the two calls.
      if (!entry) continue;
      const std::string_view text = entry->message.View();
      ASSERT_EQ(text.find_first_not_of(text[0]), std::string_view::npos);
    }
  });
  std::thread a(write, 'a'), b(write, 'b');
  a.join();
  b.join();
  done = true;
  reader.join();
  EXPECT_GE(Logger::Ring().GetLatestIndex(), 0);
}

TEST(LogRing, ErrorsGetACode) {
  CapturedLog log;
  const auto code = [] {
    return Logger::Ring().GetLogLine(Logger::Ring().GetLatestIndex())->errorCode;
  };
  Logger::Error(55, "given");
  EXPECT_EQ(code(), 55);
  Logger::Warn("none");
  EXPECT_EQ(code(), 0);

  // The first ten UTF-16 units count.
  Logger::Error(0, "0123456789 one");
  const int32_t made = code();
  EXPECT_GE(made, 900'000'000);
  EXPECT_LE(made, 999'999'999);
  Logger::Error(0, "0123456789 two");
  EXPECT_EQ(code(), made);
  Logger::Error(0, "012345678x");
  EXPECT_NE(code(), made);

  // With a call stack, the place counts and not the text.
  CaptureStack = [] { return StackTrace{{"battle.cpp", 1200, 7, "Tick", "float", 16}, {}}; };
  // The hook is global, so it is set back to null below, before it can affect other tests.
  Logger::Error(0, "one");
  const int32_t fromStack = code();
  Logger::Error(0, "two");
  EXPECT_EQ(code(), fromStack);
  CaptureStack = nullptr;
  CharArray stack;
  WriteText(stack, Logger::Ring().GetLogLine(Logger::Ring().GetLatestIndex())->stackTrace);
  EXPECT_EQ(stack.View(), "battle.cpp:1,200:7\tTickfloat\t16\n::\t\n");
  // The remainder is taken before std::abs, which keeps the smallest integer away from it. The
  // result lies between 900,000,000 and 999,999,999.
  EXPECT_EQ(fromStack, std::abs(GetStableMessageHash(stack.View()) % 100'000'000) + 900'000'000);
}

TEST(LogRing, ReferenceNamesAnEntryOfTheCurrentRing) {
  CapturedLog log;
  LogEntryReference reference;
  EXPECT_FALSE(reference);
  Logger::Info("old");
  // The reference holds just an index, so after the clear it names whatever entry gets index 0
  // next.
  reference.logIndex = 0;
  EXPECT_EQ(reference.Value()->message.View(), "old");
  Logger::Clear();
  EXPECT_FALSE(reference);
  Logger::Info("new");
  EXPECT_EQ(reference.Value()->message.View(), "new");
}

}  // namespace
}  // namespace vorn

/*
 * Checks that a pool runs tasks side by side, outlives a task that throws, and can tell when its
 * work takes too long. Latches set the order, so no test sleeps.
 */
#include "system/threads/thread_pool.h"

#include <gtest/gtest.h>

#include <latch>
#include <stdexcept>

#include "system/logging/engine_log.h"

namespace vorn {
namespace {

TEST(ThreadPool, RunsTasksAtTheSameTimeAndSurvivesTheirFailures) {
  // Static, so that the receiver can use it without a capture.
  static std::string logged;
  logged.clear();
  SetEngineLogReceiver(
      [](EngineLogType, std::string_view message, std::string_view) { logged = message; });
  {
    ThreadPool pool(2);
    std::latch failed(1);
    pool.Post([&] {
      struct AtEnd {
        std::latch& latch;
        // Counts down while the exception unwinds the task; otherwise the wait below would never
        // end.
        ~AtEnd() { latch.count_down(); }
      } atEnd{failed};
      throw std::runtime_error("broken task");
    });
    failed.wait();
    std::latch both(3);  // each task waits for the other
    pool.Post([&] { both.arrive_and_wait(); });
    pool.Post([&] { both.arrive_and_wait(); });
    both.arrive_and_wait();
  }
  SetEngineLogReceiver(nullptr);
  EXPECT_EQ(logged, "broken task");
}

TEST(ThreadPool, KnowsOfATaskThatItHasWaitedForInVain) {
  std::latch slow(1), ended(1);
  ThreadPool pool(1);
  // The only thread is held by the latch, so even a millisecond runs out. The later hour keeps a
  // slow machine from looking late.
  pool.patience = std::chrono::milliseconds(1);
  pool.Post([&] { slow.wait(); });
  EXPECT_TRUE(pool.IsLate());
  slow.count_down();
  pool.patience = std::chrono::hours(1);
  pool.Post([&] { ended.count_down(); });
  EXPECT_FALSE(pool.IsLate());
}

}  // namespace
}  // namespace vorn

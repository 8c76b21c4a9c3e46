/*
 * Drives a callback queue with callbacks that add their name to one shared string, so the order of
 * running reads as a word.
 */
#include "foundation/collections/callback_queue.h"

#include <gtest/gtest.h>

#include <functional>

#include "foundation/logging/captured_log.h"

namespace vorn {
namespace {

class CallbackQueueTest : public testing::Test {
 protected:
  void Enqueue(const std::string& name, int32_t priority, std::string_view id = {}) {
    queue_.Enqueue([this, name] { ran_ += name; }, priority, id);
  }
  std::string RunAll() {
    while (const auto callback = queue_.Dequeue()) callback();
    return std::exchange(ran_, "");
  }

  CapturedLog log_;
  CallbackQueue<std::function<void()>> queue_;
  std::string ran_;
};

TEST_F(CallbackQueueTest, OrdersByPriorityThenArrival) {
  Enqueue("a", 0);
  Enqueue("b", -1);
  Enqueue("c", 0);
  Enqueue("d", 1);
  Enqueue("e", 0);
  // The argument bounds the priority: b at -1 is taken, then nothing more is found although a, c,
  // d and e still wait.
  queue_.Dequeue(-1)();
  EXPECT_FALSE(queue_.Dequeue(-1));
  EXPECT_EQ(RunAll(), "baced");
}

TEST_F(CallbackQueueTest, QueuesAnIdOnce) {
  Enqueue("a", 0, "ShowEventDialog");
  Enqueue("b", 0);
  Enqueue("c", -1, "ShowEventDialog");
  Enqueue("d", 0);
  EXPECT_EQ(
      log_.Lines(),
      (std::vector<std::string>{"Warn: Dropping callback ShowEventDialog because already queued"}));
  EXPECT_EQ(RunAll(), "abd");
  // Taking a out freed the id, so e is accepted under it.
  Enqueue("e", 0, "ShowEventDialog");
  EXPECT_EQ(RunAll(), "e");
}

TEST_F(CallbackQueueTest, PassesOverEmptyCallbacks) {
  queue_.Enqueue({}, 0);
  Enqueue("a", 1);
  queue_.Enqueue({}, 2);
  // Empty callbacks count as queued until Dequeue passes over them. If it returned one, RunAll
  // would stop there before reaching a.
  EXPECT_EQ(queue_.Count(), 3u);
  EXPECT_EQ(RunAll(), "a");
  EXPECT_EQ(queue_.Count(), 0u);
}

}  // namespace
}  // namespace vorn

/*
 * Checks that delayed calls run in Advance when due, and not once cancelled.
 */
#include "model/context/delayed_calls.h"

#include <gtest/gtest.h>

#include <string>

namespace vorn {
namespace {

TEST(DelayedCalls, RunWhenTheyAreDueUnlessDropped) {
  std::string log;
  DelayedCalls delayed;
  const auto later = delayed.After(1, [&] { log += 'l'; });
  DelayedCalls::Ticket again;
  const auto first = delayed.NextFrame([&] {
    log += 'f';
    again = delayed.NextFrame([&] { log += 'a'; });
  });
  auto dropped = delayed.NextFrame([&] { log += 'd'; });
  dropped.Cancel();
  delayed.Advance(0.5);
  EXPECT_EQ(log, "f");
  EXPECT_TRUE(later.IsWaiting());
  delayed.Advance(0.5);
  // l is due after 0.5 + 0.5. The call that f queued had to wait for this second Advance.
  EXPECT_EQ(log, "fla");
  EXPECT_FALSE(later.IsWaiting());
}

}  // namespace
}  // namespace vorn

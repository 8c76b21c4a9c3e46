/*
 * Moves a hand-set time forward and checks the steps, durations and total time that the clock
 * tells.
 */
#include "engine/time/frame_clock.h"

#include <gtest/gtest.h>

namespace vorn {
namespace {

TEST(FrameClock, TellsTheStepsDueInEachFrame) {
  std::chrono::steady_clock::time_point now;
  FrameClock clock([&] { return now; });
  struct {
    int frameMs;
    float timeScale;
    int steps;
    float deltaTime;
  } frames[] = {
      {60, 1, 0, 0.06f},  {60, 1, 1, 0.06f}, {190, 1, 2, 0.19f},
      {5000, 1, 2, 0.2f},  // a long pause isn't made up for
      {150, 0, 0, 0},     {60, 4, 2, 0.24f}, {20, 4, 1, 0.08f},
  };
  // The counts fit steps of 0.1 s with the rest carried over: 60 ms give none, the next 60 make
  // 0.12 s, so one step with 0.02 left.
  for (const auto& frame : frames) {
    now += std::chrono::milliseconds(frame.frameMs);
    clock.timeScale = frame.timeScale;
    EXPECT_EQ(clock.NextFrame(), frame.steps) << frame.frameMs;
    EXPECT_FLOAT_EQ(clock.DeltaTime(), frame.deltaTime) << frame.frameMs;
    EXPECT_FLOAT_EQ(clock.UnscaledDeltaTime(), static_cast<float>(frame.frameMs) / 1000);
  }
  // The frames add up to 5540 ms, so 460 more make 6 s: neither the time scale nor the cap on long
  // frames touches this total.
  now += std::chrono::milliseconds(460);
  EXPECT_DOUBLE_EQ(clock.SinceStart().count(), 6);
}

}  // namespace
}  // namespace vorn

/*
 * Moves a clock through frames of chosen length and speed and checks the fixed steps of 0.1 s that
 * fall due, along with scaled and real time.
 */
#include "system/time/frame_clock.h"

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
  int allSteps = 0;
  // What a frame leaves over counts for the next: 0.06 gives no step, 0.12 one, 0.31 two more. The
  // 5 s pause counts as 0.2 s and brings the time to 0.51.
  for (const auto& frame : frames) {
    now += std::chrono::milliseconds(frame.frameMs);
    clock.timeScale = frame.timeScale;
    clock.NextFrame();
    int steps = 0;
    for (; clock.NextFixedStep(); ++steps) {
      EXPECT_FLOAT_EQ(clock.DeltaTime(), 0.1f);
      EXPECT_NEAR(clock.Time(), 0.1 * ++allSteps, 1e-6);
    }
    EXPECT_EQ(steps, frame.steps) << frame.frameMs;
    // After the last step the clock tells the frame's own delta again, not 0.1.
    EXPECT_FLOAT_EQ(clock.DeltaTime(), frame.deltaTime) << frame.frameMs;
    EXPECT_FLOAT_EQ(clock.UnscaledDeltaTime(), static_cast<float>(frame.frameMs) / 1000);
  }
  EXPECT_EQ(clock.FrameNumber(), 7);
  EXPECT_NEAR(clock.Time(), 0.83, 1e-6);
  EXPECT_DOUBLE_EQ(clock.UnscaledTime(), 5.54);
  now += std::chrono::milliseconds(460);
  EXPECT_DOUBLE_EQ(clock.SinceStart().count(), 6);

  now += std::chrono::hours(1);
  clock.SkipPause();
  now += std::chrono::milliseconds(60);
  clock.NextFrame();
  EXPECT_FLOAT_EQ(clock.UnscaledDeltaTime(), 0.06f);
  // Neither the hour nor the 460 ms before it is counted: 5.54 + 0.06.
  EXPECT_DOUBLE_EQ(clock.UnscaledTime(), 5.6);
}

}  // namespace
}  // namespace vorn

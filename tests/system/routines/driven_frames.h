// Frames for a test, at whatever pace it likes.
#pragma once

#include <chrono>

#include "system/routines/routine_scheduler.h"
#include "system/time/frame_clock.h"

namespace vorn {

struct DrivenFrames {
  void Run(int frames = 1, std::chrono::milliseconds each = std::chrono::milliseconds(100)) {
    for (int i = 0; i < frames; ++i) {
      now += each;
      clock.NextFrame();
      scheduler.RunFrame();
      scheduler.RunEndOfFrame();
    }
  }

  std::chrono::steady_clock::time_point now;
  FrameClock clock{[this] { return now; }};
  RoutineScheduler scheduler{clock};
};

}  // namespace vorn

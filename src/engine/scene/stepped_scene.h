// A scene whose time passes only as it is told to run frames: for tools and benchmarks.
#pragma once

#include <chrono>

#include "engine/scene/scene.h"

namespace vorn {

class SteppedScene {
 public:
  void RunFrames(int frames = 1) {
    for (int i = 0; i < frames; ++i) {
      now_ += frameTime;
      scene.RunFrame();
    }
  }

  std::chrono::microseconds frameTime{33'333};

 private:
  std::chrono::steady_clock::time_point now_;
  FrameClock clock_{[this] { return now_; }};
  RoutineScheduler routines_{clock_};

 public:
  Scene scene{clock_, routines_};
};

}  // namespace vorn

// Keeps a loop of frames to the scene's target rate, by the wall clock.
#pragma once

#include <chrono>

namespace vorn {

class Scene;

// A service of the scene. Work that goes by frames, such as loading, is done sooner with more.
struct FrameHurry {
  int factor = 1;  // so many frames in the time of one, of which only a few are drawn
};

class FramePacer {
 public:
  // Runs one, and sleeps until the next is due. Lost time is not made up for by a rush of frames.
  void RunFrame(Scene& scene);

 private:
  using Clock = std::chrono::steady_clock;

  static Clock::duration PauseAfterPicture(Clock::duration taken);

  Clock::time_point due_ = Clock::now();
  Clock::time_point nextPicture_;  // in a hurry
};

}  // namespace vorn

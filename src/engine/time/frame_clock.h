// The engine's time: since the start, of the current frame, and the fixed steps that fall due.
#pragma once

#include <chrono>
#include <functional>

namespace vorn {

class FrameClock {
 public:
  using Now = std::function<std::chrono::steady_clock::time_point()>;

  // Tests give it a time of their own.
  explicit FrameClock(Now now = std::chrono::steady_clock::now);

  // [seconds] Settings of the main loop.
  float fixedDeltaTime = 0.1f;    // game time from one fixed step to the next
  float maximumDeltaTime = 0.2f;  // a longer frame counts as this much game time
  float timeScale = 1;            // game time for each unit of real time

  // Begins the next frame and tells how many fixed steps are due in it.
  int NextFrame();

  float DeltaTime() const { return deltaTime_; }                  // of the last frame, game time
  float UnscaledDeltaTime() const { return unscaledDeltaTime_; }  // the same in real time
  std::chrono::duration<double> SinceStart() const { return now_() - start_; }  // real time, now

 private:
  Now now_;
  std::chrono::steady_clock::time_point start_;
  std::chrono::steady_clock::time_point frameStart_;
  float deltaTime_ = 0;
  float unscaledDeltaTime_ = 0;
  double sinceStep_ = 0;  // game time since the last fixed step
};

}  // namespace vorn

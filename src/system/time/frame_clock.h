// The client's time: since the start, of the current frame, and the fixed steps that fall due.
// "Game time" runs at `timeScale`; "unscaled" and "real" time don't.
#pragma once

#include <chrono>
#include <cstdint>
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

  //   clock.NextFrame();
  //   while (clock.NextFixedStep()) ...
  void NextFrame();
  // Leaves out the time since the last frame, in which there were none on purpose.
  void SkipPause();
  // Enters the next step that is due in this frame, or returns to the frame and gives false.
  bool NextFixedStep();

  int64_t FrameNumber() const { return frameNumber_; }  // 0 before the first

  // [seconds] Game time. Inside a fixed step both are the step's.
  float DeltaTime() const { return inFixedStep_ ? fixedDeltaTime : deltaTime_; }
  double Time() const { return inFixedStep_ ? fixedTime_ : time_; }

  // [seconds] Real time: of the last frame, until this one began, and until now.
  float UnscaledDeltaTime() const { return unscaledDeltaTime_; }
  double UnscaledTime() const {
    return std::chrono::duration<double>(frameStart_ - start_).count();
  }
  std::chrono::duration<double> SinceStart() const { return now_() - start_; }

 private:
  Now now_;
  std::chrono::steady_clock::time_point start_;
  std::chrono::steady_clock::time_point frameStart_;
  int64_t frameNumber_ = 0;
  float deltaTime_ = 0;
  float unscaledDeltaTime_ = 0;
  double time_ = 0;
  double fixedTime_ = 0;  // of the latest fixed step
  bool inFixedStep_ = false;
};

}  // namespace vorn

// The clock of an effect that does something every so many seconds.
#pragma once

namespace vorn {

class IntervalTimer {
 public:
  // True when the interval is over: at most once a step. What is left counts towards the next.
  bool Advance(float deltaTime, float intervalSeconds) {
    waitedSeconds_ += deltaTime;
    const bool over = waitedSeconds_ >= intervalSeconds;
    if (over) waitedSeconds_ -= intervalSeconds;
    return over;
  }

 private:
  float waitedSeconds_ = 0;
};

}  // namespace vorn

/*
 * Moves time_ between 0 and 1 on each animated frame and hands the eased share to Show, which the
 * kinds implement. Being enabled is what playing means: Play enables, Finish disables, and
 * direction_ tells which end counts.
 */
#include "engine/tweens/tweener.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "engine/tweens/tween.h"

namespace vorn {

void Tweener::Declare(Settings& settings) {
  Component::Declare(settings);
  settings.Add("seconds", seconds);
  settings.Add("delaySeconds", delaySeconds);
  settings.Add("ease", ease);
  settings.Add("repeat", repeat);
  settings.Add("realTime", realTime);
  settings.Add("onFinished", onFinished_);
  settings.Action("PlayForward", this, &Tweener::PlayForward);
  settings.Action("PlayBackward", this, &Tweener::PlayBackward);
  settings.Action("Restart", this, &Tweener::Restart);
}

void Tweener::Play(float direction) {
  direction_ = direction;
  SetEnabled(true);
}

void Tweener::Rewind() {
  time_ = waitedSeconds_ = 0;
  direction_ = 1;
  Show(0);
}

void Tweener::Restart() {
  Rewind();
  PlayForward();
}

void Tweener::BeginAnew(float length) {
  seconds = length;
  delaySeconds = 0;
  repeat = Repeat::kOnce;
  whenFinished = nullptr;
  Rewind();
  // Without a length it shows the end at once and bypasses Finish, so no callback or event comes.
  if (length <= 0) Show(time_ = 1);
  SetEnabled(length > 0);
}

void Tweener::OnAnimate() {
  float delta = TweenDeltaSeconds(realTime);
  const float waited = std::clamp(delaySeconds - waitedSeconds_, 0.0f, delta);
  waitedSeconds_ += waited;
  delta -= waited;

  constexpr float kSlack = 1e-5f;  // whole frames mustn't need one more for their rounding
  const bool isWaiting = waitedSeconds_ < delaySeconds;
  time_ += direction_ * (seconds > 0 ? delta / seconds : !isWaiting);
  const bool atEnd = direction_ > 0 ? time_ >= 1 - kSlack : time_ <= kSlack;
  if (atEnd && repeat == Repeat::kOnce) return Finish();
  if (time_ < 0 || time_ > 1) {
    // A ping-pong at 1.25 has done one lap: 0.25 is left, mirrored to 0.75, and the direction
    // turns. At -0.25 the floor is -1, which gives 0.75 and then 0.25.
    const float laps = std::floor(time_);
    time_ -= laps;
    if (repeat == Repeat::kPingPong && std::fmod(laps, 2.0f) != 0) {
      time_ = 1 - time_;
      direction_ = -direction_;
    }
  }
  Show(Eased(ease, time_));
}

void Tweener::Finish() {
  Show(time_ = direction_ > 0);
  SetEnabled(false);
  // Emptied before the call, so that a callback can set the next one without losing it.
  if (const auto callback = std::exchange(whenFinished, nullptr)) callback();
  finished.Raise();
  onFinished_();
}

}  // namespace vorn

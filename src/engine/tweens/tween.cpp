/*
 * Keeps the running tweens in one list, steps them once a frame and drops the finished ones. The
 * list holds shared pointers and a Tween only a weak one, so its setters do nothing once the tween
 * is gone. A sequel holds its predecessor by a shared pointer, so it can still read that one's
 * state and overshoot after the list has dropped it.
 */
#include "engine/tweens/tween.h"

#include <algorithm>

#include "foundation/logging/logger.h"

namespace vorn {

struct RunningTween {
  enum class State { kRunning, kCompleted, kKilled };

  bool IsRunning() const {
    // A sequel asks its predecessor, and that one its own, so a kill or a lost target anywhere up
    // the chain ends all that wait after it.
    return state == State::kRunning && target && (!earlier || !earlier->WasCutShort());
  }
  bool WasCutShort() const { return state != State::kCompleted && !IsRunning(); }

  void Advance() {
    if (earlier && earlier->state == State::kRunning) return;
    // In a sequence it gets what the one before has left of the frame.
    elapsed +=
        earlier ? std::max(earlier->elapsed - earlier->seconds, 0.0f) : TweenDeltaSeconds(realTime);
    // Let go here, so that the overshoot is handed over once and later frames add their own time.
    // A 0.1 s tween that reached 0.12 s passes on 0.02 s.
    earlier.reset();
    if (elapsed < 0) return;

    constexpr float kSlackSeconds = 1e-5f;  // whole frames mustn't need one more for their rounding
    // Zero seconds make this true at once, so the division below isn't reached.
    const bool done = elapsed + kSlackSeconds >= seconds;
    step(done ? 1 : Eased(ease, elapsed / seconds), relative);
    if (onUpdate && IsRunning()) onUpdate();
    if (!done || !IsRunning()) return;
    // Set before the callback, which therefore finds the tween no longer running.
    state = State::kCompleted;
    if (onComplete) onComplete();
  }

  Handle<const Tracked> target;
  float seconds = 0;
  Tweens::Step step;
  Ease ease = Ease::kOutQuad;
  bool relative = false;
  bool realTime = false;
  std::shared_ptr<RunningTween> earlier;
  std::function<void()> onUpdate, onComplete;
  float elapsed = 0;  // [s] negative during its delay
  State state = State::kRunning;
};

template <class Change>
const Tween& Tween::Changed(Change change) const {
  if (const auto tween = tween_.lock()) change(*tween);
  return *this;
}

const Tween& Tween::With(Ease ease) const {
  return Changed([&](RunningTween& tween) { tween.ease = ease; });
}

const Tween& Tween::Delayed(float seconds) const {
  return Changed([&](RunningTween& tween) { tween.elapsed = -seconds; });
}

const Tween& Tween::Relative() const {
  return Changed([](RunningTween& tween) { tween.relative = true; });
}

const Tween& Tween::InRealTime() const {
  return Changed([](RunningTween& tween) { tween.realTime = true; });
}

const Tween& Tween::After(const Tween& earlier) const {
  // An earlier tween that is already gone leaves null here, and this one begins without waiting.
  return Changed([&](RunningTween& tween) { tween.earlier = earlier.tween_.lock(); });
}

const Tween& Tween::OnUpdate(std::function<void()> callback) const {
  return Changed([&](RunningTween& tween) { tween.onUpdate = std::move(callback); });
}

const Tween& Tween::OnComplete(std::function<void()> callback) const {
  return Changed([&](RunningTween& tween) { tween.onComplete = std::move(callback); });
}

bool Tween::IsRunning() const {
  const auto tween = tween_.lock();
  return tween && tween->IsRunning();
}

void Tween::Kill() const {
  if (IsRunning()) tween_.lock()->state = RunningTween::State::kKilled;
}

Tweens::Tweens() : onFrame_(Scene::Current().phases.tweens.Subscribe([this] { Advance(); })) {}

Tween Tweens::Add(const Tracked& target, float seconds, Step step) {
  Tween tween;
  tween.tween_ = running_.emplace_back(
      std::make_shared<RunningTween>(RunningTween{&target, seconds, std::move(step)}));
  return tween;
}

bool Tweens::AnyOn(const Tracked& target) const {
  return std::ranges::any_of(
      running_, [&](const auto& tween) { return tween->target == &target && tween->IsRunning(); });
}

void Tweens::KillAllOn(const Tracked& target) {
  for (const auto& tween : running_) {
    if (tween->target == &target && tween->IsRunning()) tween->state = RunningTween::State::kKilled;
  }
}

void Tweens::Advance() {
  // Those that a callback starts begin in the next frame.
  for (size_t i = 0, count = running_.size(); i < count; ++i) {
    // Refers to the tween itself and not to its slot, since a callback may add tweens and so move
    // the vector's storage.
    RunningTween& tween = *running_[i];
    try {
      if (tween.IsRunning()) tween.Advance();
    } catch (const std::exception& exception) {
      tween.state = RunningTween::State::kKilled;
      Logger::Error(0, "A tween ended with an exception:", exception.what());
    }
  }
  // Only after the loop, as erasing inside it would shift the indices.
  std::erase_if(running_, [](const auto& tween) { return !tween->IsRunning(); });
}

float TweenDeltaSeconds(bool realTime) {
  const FrameClock& clock = SceneClock();
  return realTime ? std::min(clock.UnscaledDeltaTime(), clock.maximumDeltaTime) : clock.DeltaTime();
}

}  // namespace vorn

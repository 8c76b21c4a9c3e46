// Takes any number, vector or colour to a new value over time:
//
//   TweenTo(*this, &Bar::shown_, 0.5f, 1).OnUpdate([this] { Redraw(); });
//   const Tween up = TweenTo(icon, &SceneObject::LocalScale, &SceneObject::SetLocalScale, big,
//   0.1f); TweenTo(icon, &SceneObject::LocalScale, &SceneObject::SetLocalScale, small,
//   0.2f).After(up);
//
// The target is any Tracked, and the tween ends with it. It starts from the value that it finds
// when it begins, and goes by game time, ending slowly, unless told otherwise.
#pragma once

#include <concepts>
#include <functional>
#include <memory>
#include <optional>
#include <type_traits>
#include <utility>
#include <vector>

#include "engine/scene/handle.h"
#include "engine/scene/scene.h"
#include "engine/tweens/blend.h"
#include "engine/tweens/ease.h"

namespace vorn {

struct RunningTween;

// A tween that was started. It doesn't own it, and may outlive it.
class Tween {
 public:
  Tween() = default;

  const Tween& With(Ease ease) const;
  const Tween& Delayed(float seconds) const;
  const Tween& Relative() const;  // its value is added to the one that it finds
  const Tween& InRealTime() const;
  // Makes a sequence: it begins when `earlier` completes, and is killed when that is.
  const Tween& After(const Tween& earlier) const;
  const Tween& OnUpdate(std::function<void()> callback) const;
  const Tween& OnComplete(std::function<void()> callback) const;

  bool IsRunning() const;  // or waiting for its turn
  void Kill() const;       // the value stays where it is, and it doesn't complete

 private:
  friend class Tweens;
  template <class Change>
  const Tween& Changed(Change change) const;

  std::weak_ptr<RunningTween> tween_;
};

// The scene's service. Of several tweens on one value the youngest has the last word.
class Tweens {
 public:
  using Step = std::function<void(float share, bool relative)>;

  Tweens();

  Tween Add(const Tracked& target, float seconds, Step step);
  bool AnyOn(const Tracked& target) const;
  void KillAllOn(const Tracked& target);

 private:
  void Advance();

  std::vector<std::shared_ptr<RunningTween>> running_;
  Subscription onFrame_;
};

// The time of this frame, for both kinds of tween. A long frame counts as the clock's maximum.
float TweenDeltaSeconds(bool realTime);

// `get(target)` and `set(target, value)` are member functions or anything else that can be called.
template <std::derived_from<Tracked> Target, std::invocable<Target&> Get, class Set,
          class Value = std::decay_t<std::invoke_result_t<Get, Target&>>>
Tween TweenTo(Target& target, Get get, Set set, std::type_identity_t<Value> end, float seconds) {
  auto step = [=, &target, start = std::optional<Value>()](float share, bool relative) mutable {
    if (!start) {
      start = std::invoke(get, target);
      if constexpr (std::same_as<Value, Quaternion>) {
        if (relative) end = *start * end;
      } else if constexpr (std::same_as<Value, Rect>) {
        if (relative) end = Rect::Between(start->Min() + end.Min(), start->Max() + end.Max());
      } else {
        if (relative) end = *start + end;
      }
    }
    std::invoke(set, target, Blend(*start, end, share));
  };
  return Service<Tweens>().Add(target, seconds, std::move(step));
}

template <std::derived_from<Tracked> Target, class Value, class Owner>
Tween TweenTo(Target& target, Value Owner::*field, std::type_identity_t<Value> end, float seconds) {
  const auto set = [field](Target& owner, const Value& value) { owner.*field = value; };
  return TweenTo(target, field, set, end, seconds);
}

}  // namespace vorn

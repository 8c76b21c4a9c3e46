// A component that takes one property of its object from one value to another. It plays while it is
// enabled, and disables itself at the end. The kinds are in tweeners.h.
#pragma once

#include <functional>
#include <optional>
#include <string_view>

#include "engine/scene/scene_object.h"
#include "engine/templates/settings.h"
#include "engine/tweens/blend.h"
#include "engine/tweens/ease.h"

namespace vorn {

class Tweener : public Component {
 public:
  enum class Repeat { kOnce, kLoop, kPingPong };
  friend constexpr std::string_view NamesOf(Repeat) { return "once loop pingPong"; }

  float seconds = 1;
  float delaySeconds = 0;  // before each play from the start
  Ease ease = Ease::kLinear;
  Repeat repeat = Repeat::kOnce;
  bool realTime = true;

  // Called once, at the next end. Beginning anew drops it, so a fade that was cut short hides
  // nothing.
  std::function<void()> whenFinished;
  Event<> finished;  // at every end

  // Both go on from where it is.
  void PlayForward() { Play(1); }
  void PlayBackward() { Play(-1); }
  void Rewind();  // shows the start; it goes on if it was playing
  void Restart();

  void Declare(Settings& settings) override;

 protected:
  virtual void Show(float share) = 0;
  void BeginAnew(float length);

 private:
  void OnAnimate() override;
  void Play(float direction);
  void Finish();

  ActionCall onFinished_;
  float time_ = 0;  // from 0 to 1
  float direction_ = 1;
  float waitedSeconds_ = 0;
};

// `Self` has `Value Read()` and `void Write(Value)` for its property.
template <class Self, class Value>
class TweenerOf : public Tweener {
 public:
  // From the present value, with the tweener that the object has, if it has one. 0 s sets it at
  // once.
  static Self& Begin(SceneObject& object, float length, const Value& end,
                     Ease way = Ease::kLinear) {
    Self& tweener = object.GetOrAdd<Self>();
    tweener.from = tweener.Read();
    tweener.to = end;
    tweener.ease = way;
    tweener.BeginAnew(length);
    return tweener;
  }

  // Left out, either is the value that it finds when it first plays.
  std::optional<Value> from, to;

  void Declare(Settings& settings) override {
    Tweener::Declare(settings);
    settings.Add("from", from);
    settings.Add("to", to);
  }

 private:
  void Show(float share) override {
    Self& self = static_cast<Self&>(*this);
    if (!from) from = self.Read();
    if (!to) to = self.Read();
    self.Write(Blend(*from, *to, share));
  }
};

}  // namespace vorn

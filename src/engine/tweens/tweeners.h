// The tweeners there are. In a template or from code:
//
//   <TweenScale to="1.1" seconds="0.5" ease="inOutSine" repeat="pingPong"/>
//   TweenAlpha::Begin(toast, 0.2f, 0).whenFinished = [&toast] { toast.Destroy(); };
#pragma once

#include <string_view>

#include "engine/templates/declared_value.h"
#include "engine/tweens/tweener.h"

namespace vorn {

class TweenPosition : public TweenerOf<TweenPosition, Vector3> {
 public:
  Vector3 Read() const { return Object().LocalPosition(); }
  void Write(Vector3 position) { Object().SetLocalPosition(position); }
};

class TweenScale : public TweenerOf<TweenScale, Vector3> {
 public:
  Vector3 Read() const { return Object().LocalScale(); }
  void Write(Vector3 scale) { Object().SetLocalScale(scale); }
};

// [degrees] about x, y and z, each by itself, so that it can go round and round.
class TweenRotation : public TweenerOf<TweenRotation, Vector3> {
 public:
  Vector3 Read() const { return EulerAngles(Object().LocalRotation()); }
  void Write(Vector3 degrees) { Object().SetLocalRotation(Euler(degrees)); }
};

// The shortest way from one attitude to the other.
class TweenRotationQuat : public TweenerOf<TweenRotationQuat, Quaternion> {
 public:
  Quaternion Read() const { return Object().LocalRotation(); }
  void Write(Quaternion rotation) { Object().SetLocalRotation(rotation); }
};

// Of the object's first component that declares the setting `Self::kSetting`.
template <class Self, class Value>
class SettingTweener : public TweenerOf<Self, Value> {
 public:
  Value Read() { return Target().Get(); }
  void Write(const Value& value) { Target().Set(value); }

  void OnRead(Reading& /*reading*/) override { Target(); }

 private:
  const DeclaredValue<Value>& Target() {
    if (!target_) target_ = {this->Object(), Self::kSetting};
    if (!target_) throw Mistake("nothing here has the setting " + std::string(Self::kSetting));
    return target_;
  }

  DeclaredValue<Value> target_;
};

// Of a widget or a panel, and so of all below it.
struct TweenAlpha : SettingTweener<TweenAlpha, float> {
  static constexpr std::string_view kSetting = "alpha";
};

struct TweenFieldOfView : SettingTweener<TweenFieldOfView, float> {
  static constexpr std::string_view kSetting = "fieldOfView";
};

}  // namespace vorn

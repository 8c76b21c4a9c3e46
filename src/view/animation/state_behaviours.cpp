// Small behaviours for the states of any animator controller. Only controllers name them.

#include <string>

#include "engine/motion/animator.h"
#include "engine/scene/scene.h"
#include "engine/scene/scene_object_utils.h"
#include "engine/templates/settings.h"
#include "view/effects/random_motion.h"

namespace vorn {
namespace {

// <SetLayerWeight weightOnEntry="0.5"/>: how strongly the state's layer shows from now on.
class SetLayerWeight : public StateBehaviour {
 public:
  void Declare(Settings& settings) override { settings.Add("weightOnEntry", weightOnEntry_); }
  void OnEnter(Animator& animator, const AnimatorStateInfo& state) override {
    animator.SetLayerWeight(state.layer, weightOnEntry_);
  }

 private:
  float weightOnEntry_ = 1.0f / 256;  // unseen, but its events still come
};

// Draws the float "idleRandom" from those below the int "numIdleAnims". Only the first idle, the
// plain one, comes twice in a row.
class SetRandomIdle : public StateBehaviour {
 public:
  void OnEnter(Animator& animator, const AnimatorStateInfo&) override {
    const int32_t count = animator.GetInt("numIdleAnims");
    const int32_t drawn = count > 1 ? Scene::Current().chance.Range(0, count) : 0;
    last_ = drawn == last_ ? 0 : drawn;
    animator.SetFloat("idleRandom", static_cast<float>(last_));
  }

 private:
  int32_t last_ = 0;
};

// <SetRandomInteger parameter="style" least="0" most="2"/>; both ends can be drawn.
class SetRandomInteger : public StateBehaviour {
 public:
  void Declare(Settings& settings) override {
    settings.Require("parameter", parameter_);
    settings.Add("least", least_);
    settings.Require("most", most_);
  }
  void OnEnter(Animator& animator, const AnimatorStateInfo&) override {
    animator.SetInt(parameter_, Scene::Current().chance.Range(least_, most_ + 1));
  }

 private:
  std::string parameter_;
  int32_t least_ = 0;
  int32_t most_ = 0;
};

// Keeps a crowd from moving as one: while in the state, each animator has a speed of its own.
class RandomiseAnimSpeed : public StateBehaviour {
 public:
  void Declare(Settings& settings) override {
    settings.Add("minSpeed", minSpeed_);
    settings.Add("maxSpeed", maxSpeed_);
  }
  void OnEnter(Animator& animator, const AnimatorStateInfo&) override {
    entranceSpeed_ = animator.speed;
    animator.speed = Scene::Current().chance.Range(minSpeed_, maxSpeed_);
  }
  void OnExit(Animator& animator, const AnimatorStateInfo&) override {
    animator.speed = entranceSpeed_;
  }

 private:
  float minSpeed_ = 0.8f;
  float maxSpeed_ = 1.2f;
  float entranceSpeed_ = 1;
};

// <StateBooleanSetter parameter="busy"/>: it is true until just before the state's end.
class StateBooleanSetter : public StateBehaviour {
 public:
  void Declare(Settings& settings) override { settings.Require("parameter", parameter_); }
  void OnEnter(Animator& animator, const AnimatorStateInfo&) override {
    animator.SetBool(parameter_, true);
  }
  void OnUpdate(Animator& animator, const AnimatorStateInfo& state) override {
    constexpr float kNearlyOver = 0.99f;
    if (state.normalizedTime == lastNormalizedTime_) return;
    lastNormalizedTime_ = state.normalizedTime;
    animator.SetBool(parameter_, state.normalizedTime < kNearlyOver);
  }
  void OnExit(Animator& animator, const AnimatorStateInfo&) override {
    animator.SetBool(parameter_, false);
  }

 private:
  std::string parameter_;
  float lastNormalizedTime_ = -1;
};

// <EnableRandomMotion motion="hull"/>: that floats while in the state, and eases back to rest after
// it. Left out, it is the animator's own object.
class EnableRandomMotion : public StateBehaviour {
 public:
  void Declare(Settings& settings) override {
    settings.Add("motion", motion_);
    settings.Add("disableTime", disableTime_);
  }
  void OnEnter(Animator& animator, const AnimatorStateInfo&) override {
    if (RandomMotion* motion = MotionOf(animator)) motion->EnableMotion();
  }
  void OnExit(Animator& animator, const AnimatorStateInfo&) override {
    if (RandomMotion* motion = MotionOf(animator)) motion->DisableMotion(disableTime_);
  }

 private:
  // By name: a controller is no part of the model's template.
  RandomMotion* MotionOf(const Animator& animator) const {
    const SceneObject* object = motion_.empty()
                                    ? &animator.Object()
                                    : SceneObjectUtils::FindByName(animator.Object(), motion_);
    return object ? object->Get<RandomMotion>() : nullptr;
  }

  std::string motion_;
  float disableTime_ = 1;  // [s]
};

REGISTER_STATE_BEHAVIOUR(SetLayerWeight);
REGISTER_STATE_BEHAVIOUR(SetRandomIdle);
REGISTER_STATE_BEHAVIOUR(SetRandomInteger);
REGISTER_STATE_BEHAVIOUR(RandomiseAnimSpeed);
REGISTER_STATE_BEHAVIOUR(StateBooleanSetter);
REGISTER_STATE_BEHAVIOUR(EnableRandomMotion);

}  // namespace
}  // namespace vorn

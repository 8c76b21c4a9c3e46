// Code that runs with a state of an animator. It is written inside the state, under the name of its
// class, with its declared settings; each animator has a copy of its own. One inside a layer is
// entered when the animator starts, and no more.
#pragma once

#include <memory>
#include <string_view>

#include "engine/assets/asset.h"

namespace vorn {

class Animator;

struct AnimatorStateInfo {
  std::string_view name;  // as long as the controller
  int layer = 0;
  float length = 0;          // [s]
  float normalizedTime = 0;  // in lengths; it goes on beyond 1
};

class StateBehaviour : public Asset {
 public:
  static std::unique_ptr<StateBehaviour> Make(std::string_view className);  // null if unknown
  std::unique_ptr<StateBehaviour> Copy();

  // Entered when the fade into the state begins, left when the fade out of it has ended, and not
  // left when the animator is reset. They may do anything to the animator.
  virtual void OnEnter(Animator& /*animator*/, const AnimatorStateInfo& /*state*/) {}
  virtual void OnUpdate(Animator& /*animator*/, const AnimatorStateInfo& /*state*/) {}
  virtual void OnExit(Animator& /*animator*/, const AnimatorStateInfo& /*state*/) {}

 private:
  std::string_view className_;
};

#define REGISTER_STATE_BEHAVIOUR(Class) REGISTER_ASSET(Class, #Class)

}  // namespace vorn

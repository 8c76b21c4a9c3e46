// Beside an Animator, which would start afresh: it goes on where it was when its object is hidden
// and shown again.
#pragma once

#include <string>
#include <vector>

#include "engine/motion/animator_controller.h"
#include "engine/scene/component.h"

namespace vorn {

class AnimatorStateSaver : public Component {
 public:
  bool inUse = true;  // otherwise it neither saves nor restores

 private:
  struct SavedState {
    std::string name;
    float normalizedTime;
  };

  void OnEnabled() override;
  void OnDisabled() override;

  std::vector<SavedState> states_;  // for each layer
  std::vector<AnimatorParameter> parameters_;
};

}  // namespace vorn

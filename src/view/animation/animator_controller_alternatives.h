// Beside an Animator: the controllers by which a model moves at home, in battle and on a screen.
#pragma once

#include <memory>
#include <vector>

#include "engine/motion/animator_controller.h"
#include "engine/scene/component.h"
#include "sim/battle/setups/world_setup.h"

namespace vorn {

class AnimatorControllerAlternatives : public Component {
 public:
  // Null where the model has none, and so keeps the one that it has.
  const AnimatorController* GetController(AnimatorControllerType type);

  void Declare(Settings& settings) override;

 private:
  const AnimatorController* GetUiController();

  Handle<const AnimatorController> canvas_, battle_, ui_;
  // Other bases for `ui`, to try out on the squad's screen. A tunable picks one, counting from 1.
  std::vector<Handle<const AnimatorController>> uiBases_;
  std::unique_ptr<AnimatorController> rebasedUi_;  // the asset is shared, and so stays as it is
};

}  // namespace vorn

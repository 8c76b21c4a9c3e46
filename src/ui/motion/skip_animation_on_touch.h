// Rushes the clips of an object's ClipPlayer to their ends.
#pragma once

#include "engine/scene/component.h"

namespace vorn {

void RushClips(const SceneObject& object);

// Lets a touch anywhere on the screen do it. No template of the demo has one.
class SkipAnimationOnTouch : public Component {
 private:
  void OnFrame() override;

  bool hasSpedUp_ = false;
};

}  // namespace vorn

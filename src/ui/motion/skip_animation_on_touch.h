// Lets a touch anywhere on the screen rush the clips of its object's ClipPlayer to their ends.
#pragma once

#include "engine/scene/component.h"

namespace vorn {

class SkipAnimationOnTouch : public Component {
 private:
  void OnFrame() override;

  bool hasSpedUp_ = false;
};

}  // namespace vorn

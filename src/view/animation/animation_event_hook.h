// Tells what is mounted on a model when the model's view starts or stops an animation, so that it
// can move in step.
#pragma once

#include <string_view>

#include "engine/scene/component.h"

namespace vorn {

class AnimationEventHook : public Component {
 public:
  // With the name of the clip or the animator's parameter; empty when an animator just goes on.
  Event<std::string_view> animationStarted;
  Event<> animationStopped;
};

}  // namespace vorn

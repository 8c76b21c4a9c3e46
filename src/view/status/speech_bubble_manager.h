// The scene's service that decides whether a unit may say something just now, and which of its
// lines. It keeps the bubbles few: in all, and for each occasion.
#pragma once

#include <vector>

#include "engine/scene/scene_object.h"
#include "records/forward.h"

namespace vorn {

class SpeechBubbleManager {
 public:
  // Gives the bubble, which ends by itself, or null.
  Component* TryShow(const config::SpeechBubbleGroupTemplate& group, SceneObject& trackee);

 private:
  struct Shown {
    const config::SpeechBubbleTriggerTemplate* trigger;
    Handle<Component> bubble;
  };

  bool HasRoomFor(const config::SpeechBubbleTriggerTemplate* trigger);

  std::vector<Shown> shown_;
};

}  // namespace vorn

// Hides the world for as long as one of these is enabled, as a showcase behind a dialog does.
#pragma once

#include "engine/scene/scene_object.h"

namespace vorn {

class WorldDisabler : public Component {
 public:
  static WorldDisabler& Attach(SceneObject& parent);  // on an object of its own

 private:
  void OnEnabled() override;
  void OnDisabled() override;

  static FrameRoutine HideWorldOnceReady();
};

}  // namespace vorn

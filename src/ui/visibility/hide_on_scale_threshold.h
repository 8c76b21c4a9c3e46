// Hides a detail while its own object is scaled too small for it. No template of the demo has one.
#pragma once

#include "engine/scene/scene_object.h"

namespace vorn {

class HideOnScaleThreshold : public Component {
 public:
  void Declare(Settings& settings) override;

 private:
  void OnFrame() override;

  Vector3 scaleThreshold_{0.5f, 0.5f, 0.5f};  // in the interface, where the root counts as 1
  Handle<SceneObject> objectToHide_;
};

}  // namespace vorn

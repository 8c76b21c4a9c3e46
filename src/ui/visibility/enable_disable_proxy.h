// Switches other objects on and off when it is enabled or disabled itself.
// No template of the demo has one.
#pragma once

#include <vector>

#include "engine/scene/scene_object.h"

namespace vorn {

class EnableDisableProxy : public Component {
 public:
  void Declare(Settings& settings) override;

 private:
  void OnEnabled() override;
  void OnDisabled() override;

  std::vector<Handle<SceneObject>> enableOnMyEnable_, disableOnMyEnable_;
  std::vector<Handle<SceneObject>> enableOnMyDisable_, disableOnMyDisable_;
};

}  // namespace vorn

// Hides its object a while after each time that it is shown. No template of the demo has one.
#pragma once

#include "engine/scene/component.h"

namespace vorn {

class DisableCountdown : public Component {
 public:
  // With `oneShot` only this once.
  static void Disable(SceneObject& target, float seconds, bool oneShot);

  void Declare(Settings& settings) override;

 private:
  void OnEnabled() override { secondsLeft_ = seconds_; }
  void OnFrame() override;

  float seconds_ = 1;
  bool oneShot_ = false;
  float secondsLeft_ = 0;
};

}  // namespace vorn

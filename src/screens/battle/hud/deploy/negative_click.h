// Marks the place of a tap that deployed nothing, and says why if the player can mend it.
#pragma once

#include "engine/scene/scene_object.h"
#include "foundation/math/color.h"
#include "screens/battle/hud/deploy/battle_deploy_button.h"

namespace vorn {

class GenericTextOverlay;

class NegativeClick : public Component {
 public:
  void ShowAtPosition(Vector3 ground, TryDeployResult result);  // in the simulation's space

  void Declare(Settings& settings) override;

 private:
  void OnDestroyed() override;
  FrameRoutine TurnOff();

  Color textColor_{1, 0, 0, 1};
  float textHoldTime_ = 0.3f, textFadeTime_ = 0.1f, turnOffTime_ = 0.5f;  // [s]
  Vector2 textOffset_{0, 40};                                             // [units]

  Handle<GenericTextOverlay> textOverlay_;
};

}  // namespace vorn

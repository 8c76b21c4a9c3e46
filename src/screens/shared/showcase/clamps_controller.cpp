/*
 * Slides a set of clamps between an open and a closed position, at once or by a tween, and
 * switches the light that goes with the closed one. The settings fill the list, and SetClamps goes
 * through it.
 */
#include "screens/shared/showcase/clamps_controller.h"

#include "engine/scene/scene_object_utils.h"
#include "engine/templates/component_class.h"
#include "engine/templates/settings.h"

namespace vorn {

void ClampsController::TroopClamp::Declare(Settings& settings) {
  settings.Require("clampSlider", clampSlider);
  settings.Require("openPosition", openPosition);
  settings.Require("closedPosition", closedPosition);
  settings.Add("closedLight", closedLight);
}

void ClampsController::Declare(Settings& settings) {
  Component::Declare(settings);
  settings.Add("clamps", clamps_);
  settings.Add("clampAnimationDuration", clampAnimationDuration_);
}

void ClampsController::SetClamps(bool close, bool animated) {
  for (TroopClamp& clamp : clamps_) {
    if (!clamp.clampSlider) continue;
    // An earlier tween would otherwise go on writing the same position against the new goal.
    clamp.moving.Kill();
    const Vector3 goal = close ? clamp.closedPosition : clamp.openPosition;
    const auto showLight = [close, light = clamp.closedLight] {
      SceneObjectUtils::SetActiveIfExists(light, close);
    };
    // The light goes out as soon as opening begins, but waits for the end of an animated closing.
    if (!close || !animated) showLight();
    if (animated) {
      clamp.moving = TweenTo(*clamp.clampSlider, &SceneObject::LocalPosition,
                             &SceneObject::SetLocalPosition, goal, clampAnimationDuration_);
      clamp.moving.With(Ease::kInOutSine).OnComplete(showLight);
    } else {
      clamp.clampSlider->SetLocalPosition(goal);
    }
  }
}

REGISTER_COMPONENT(ClampsController);

}  // namespace vorn

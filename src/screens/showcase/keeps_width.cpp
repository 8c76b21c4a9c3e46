/*
 * Recomputes the field of view and tilt in each late frame from the values saved at creation, so
 * that nothing adds up over time.
 */
#include "screens/showcase/keeps_width.h"

#include <algorithm>
#include <cmath>

#include "engine/drawing/cameras/camera.h"
#include "engine/scene/scene_object.h"
#include "engine/templates/component_class.h"
#include "engine/templates/settings.h"
#include "foundation/math/constants.h"

namespace vorn {

void KeepsWidth::Declare(Settings& settings) {
  Component::Declare(settings);
  settings.Add("aspect", aspect_);
}

void KeepsWidth::OnCreated() {
  camera_ = Object().Get<Camera>();
  if (!camera_) return;
  fieldOfView_ = camera_->fieldOfView;
  rotation_ = Object().LocalRotation();
}

void KeepsWidth::OnLateFrame() {
  if (!camera_ || camera_->Aspect() <= 0) return;
  const float slope = std::tan(fieldOfView_ / 2 / kDegreesInRadian);
  // For 16:9 in a 4:3 window this is 1.33, so 60 degrees become about 75.2 and the tilt about 3.
  // Wider windows give 1 and change nothing.
  const float wider = std::max(1.0f, aspect_ / camera_->Aspect());
  camera_->fieldOfView = 2 * std::atan(slope * wider) * kDegreesInRadian;
  constexpr float kLookUp = 0.2f;  // of what it sees more
  const float gained = camera_->fieldOfView - fieldOfView_;
  Object().SetLocalRotation(rotation_ * Euler(-kLookUp * gained, 0, 0));
}

REGISTER_COMPONENT(KeepsWidth);

}  // namespace vorn

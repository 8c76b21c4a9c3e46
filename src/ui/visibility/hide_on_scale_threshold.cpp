/*
 * Each frame it switches another object by comparing its own object's scale with a threshold, and
 * all three axes must reach it.
 */
#include "ui/visibility/hide_on_scale_threshold.h"

#include "engine/templates/settings.h"
#include "engine/widgets/ui_root.h"

namespace vorn {

void HideOnScaleThreshold::Declare(Settings& settings) {
  Component::Declare(settings);
  settings.Add("scaleThreshold", scaleThreshold_);
  settings.Add("objectToHide", objectToHide_);
}

void HideOnScaleThreshold::OnFrame() {
  if (!objectToHide_) return;
  const UiRoot* root = UiRoot::Of(Object());
  const Vector3 scale = Object().Scale();
  // With a threshold of 0.5 and a root scaled to 0.01, an axis must reach 0.005.
  const Vector3 least = root ? Scaled(scaleThreshold_, root->Object().Scale()) : scaleThreshold_;
  objectToHide_->SetActive(scale.x >= least.x && scale.y >= least.y && scale.z >= least.z);
}

REGISTER_COMPONENT(HideOnScaleThreshold);

}  // namespace vorn

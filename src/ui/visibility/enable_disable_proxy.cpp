/*
 * Passes its own enabling and disabling on to lists of other objects, two lists for each event.
 */
#include "ui/visibility/enable_disable_proxy.h"

#include "engine/scene/scene_object_utils.h"
#include "engine/templates/settings.h"

namespace vorn {

void EnableDisableProxy::Declare(Settings& settings) {
  Component::Declare(settings);
  settings.Add("enableOnMyEnable", enableOnMyEnable_);
  settings.Add("disableOnMyEnable", disableOnMyEnable_);
  settings.Add("enableOnMyDisable", enableOnMyDisable_);
  settings.Add("disableOnMyDisable", disableOnMyDisable_);
}

void EnableDisableProxy::OnEnabled() {
  SceneObjectUtils::SetAllActive(true, enableOnMyEnable_);
  // Comes second, so an object in both lists ends up inactive.
  SceneObjectUtils::SetAllActive(false, disableOnMyEnable_);
}

// Undoes nothing by itself: what OnEnabled switched on stays on unless it is listed here too.
void EnableDisableProxy::OnDisabled() {
  SceneObjectUtils::SetAllActive(true, enableOnMyDisable_);
  SceneObjectUtils::SetAllActive(false, disableOnMyDisable_);
}

REGISTER_COMPONENT(EnableDisableProxy);

}  // namespace vorn

/*
 * Keeps a flag and sets two lists of objects to opposite states by it. The three actions, the
 * overload for a whole subtree and the component's creation all go through SetSwitch, so its event
 * is raised even if the flag doesn't change.
 */
#include "ui/visibility/boolean_switcher.h"

#include "engine/scene/scene_object_utils.h"
#include "engine/templates/settings.h"

namespace vorn {

void BooleanSwitcher::Declare(Settings& settings) {
  Component::Declare(settings);
  settings.Add("on", on_);
  settings.Add("enabledWhenTrue", enabledWhenTrue_);
  settings.Add("enabledWhenFalse", enabledWhenFalse_);
  settings.Action("EnableSwitcher", this, &BooleanSwitcher::EnableSwitcher);
  settings.Action("DisableSwitcher", this, &BooleanSwitcher::DisableSwitcher);
  settings.Action("ToggleSwitcher", this, &BooleanSwitcher::ToggleSwitcher);
}

void BooleanSwitcher::SetSwitch(bool on) {
  // Stored first, so handlers that ask IsOn get the new state.
  on_ = on;
  SceneObjectUtils::SetAllActive(on, enabledWhenTrue_);
  SceneObjectUtils::SetAllActive(!on, enabledWhenFalse_);
  stateChanged.Raise(on);
}

void BooleanSwitcher::SetSwitch(const SceneObject& root, bool on) {
  for (BooleanSwitcher* switcher : root.GetAllInChildren<BooleanSwitcher>())
    switcher->SetSwitch(on);
}

REGISTER_COMPONENT(BooleanSwitcher);

}  // namespace vorn

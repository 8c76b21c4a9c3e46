// For a tip that may lie over what the player wants to tap next: a tap on it hides it until it is
// shown again.

#include "engine/scene/scene_object.h"
#include "engine/templates/component_class.h"
#include "engine/widgets/touch/control.h"

namespace vorn {

class HideOnTap : public Control {
  void OnClick() override { Object().SetActive(false); }
};

REGISTER_COMPONENT(HideOnTap);

}  // namespace vorn

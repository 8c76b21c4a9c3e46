// A piece of a HUD that makes room for the chat's bar: it fades while that slides in.
#include <algorithm>

#include "engine/scene/scene_object.h"
#include "engine/templates/component_class.h"
#include "engine/widgets/widget.h"
#include "screens/together/chat/side_bar.h"

namespace vorn {

class HideOnSideBar : public Component {
 private:
  void OnFirstFrame() override {
    SideBar* bar = SideBar::Find();
    if (!bar) return;
    Listen(bar->visibilityChanged, [this](float visibility) { GiveWay(visibility); });
    GiveWay(bar->Visibility());
  }

  void GiveWay(float visibility) {
    if (Widget* widget = Object().Get<Widget>()) {
      widget->SetAlpha(std::clamp(1 - 3 * visibility, 0.0f, 1.0f));
    } else {
      Object().SetActive(visibility < 0.5f);
    }
  }
};

REGISTER_COMPONENT(HideOnSideBar);

}  // namespace vorn

// On a label: a tap on one of its [url=...] links opens that address.

#include "engine/scene/scene_object.h"
#include "engine/templates/settings.h"
#include "engine/widgets/text/label.h"
#include "engine/widgets/touch/control.h"
#include "session/client.h"

namespace vorn {

class LabelLinks : public Control {
  void OnClick() override {
    const Label* label = Object().Get<Label>();
    const std::optional<Vector2> touch = TouchIn(Object());
    if (!label || !touch) return;
    if (const auto link = label->LinkAt(*touch)) Client::Instance().urlOpener.Open(*link);
  }
};
REGISTER_COMPONENT(LabelLinks);

}  // namespace vorn

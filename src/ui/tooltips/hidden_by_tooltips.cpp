// Hides a widget while a tooltip is open, which would lie across it.

#include "engine/templates/component_class.h"
#include "engine/widgets/widget.h"
#include "ui/tooltips/tooltip.h"

namespace vorn {

class HiddenByTooltips : public Component {
  void OnFrame() override {
    if (auto* widget = Object().Get<Widget>()) widget->SetAlpha(TooltipOverlay::IsOpen() ? 0 : 1);
  }
};
REGISTER_COMPONENT(HiddenByTooltips);

}  // namespace vorn

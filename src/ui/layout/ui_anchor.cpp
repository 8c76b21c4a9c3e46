#include "ui/layout/ui_anchor.h"

#include "content/device/vorn_device.h"
#include "engine/templates/settings.h"
#include "records/config/ui.h"

namespace vorn {

void UIAnchor::Declare(Settings& settings) {
  ScreenAnchor::Declare(settings);
  settings.Add("notchSupport", notchSupport_);
}

Insets UIAnchor::SafeArea() const {
  const auto* region = notchSupport_ ? Service<VornDevice>().safeRegion : nullptr;
  if (!region) return {};
  return {static_cast<float>(region->leftOffset), static_cast<float>(region->topOffset),
          static_cast<float>(region->rightOffset), static_cast<float>(region->bottomOffset)};
}

REGISTER_COMPONENT(UIAnchor);

}  // namespace vorn

#include "engine/widgets/ui_root.h"

#include <algorithm>

#include "engine/drawing/screen.h"
#include "engine/templates/settings.h"
#include "engine/widgets/bounds.h"
#include "engine/widgets/layout/layout.h"
#include "engine/widgets/panels/panel.h"
#include "foundation/math/rounding.h"

namespace vorn {

void UiRoot::OnCreated() {
  SetActiveHeight(activeHeight_);
  Object().GetOrAdd<Panel>();
}

void UiRoot::SetActiveHeight(int32_t height) {
  activeHeight_ = std::max(height, 1);
  const float scale = 2.0f / activeHeight_;
  Object().SetLocalScale({scale, scale, scale});
}

float UiRoot::PixelsPerUnit() const {
  return Service<Screen>().Size().y / activeHeight_;
}

// Rounded up, so that what fills it leaves no gap.
int32_t UiRoot::FixedWidth() const {
  const Vector2 screen = Service<Screen>().Size();
  return CeilToInt(static_cast<double>(activeHeight_) * screen.x / screen.y);
}

Vector2 UiRoot::FromScreen(Vector2 pixels, const SceneObject& object) const {
  Layout::Settle(object);
  const Vector2 point = (pixels - Service<Screen>().Size() / 2) / PixelsPerUnit();
  return ToVector2(SpaceBetween(Object(), &object).TransformPoint(ToVector3(point)));
}

Vector2 UiRoot::ToScreen(Vector2 point, const SceneObject& object) const {
  Layout::Settle(object);
  const Vector3 inRoot = SpaceBetween(object, &Object()).TransformPoint(ToVector3(point));
  return ToVector2(inRoot) * PixelsPerUnit() + Service<Screen>().Size() / 2;
}

void UiRoot::Declare(Settings& settings) {
  Widget::Declare(settings);
  settings.Add("activeHeight", activeHeight_);
}

REGISTER_ELEMENT(UiRoot, "root");

}  // namespace vorn

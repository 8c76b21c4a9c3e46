/*
 * Derives the root's size and scale from the screen, and converts between pixels and the space of
 * the objects below. ActiveHeight is the basis for the scale, the width and the pixels per unit,
 * so FitScreen has to run again when the screen or the height changes.
 */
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
  FitScreen();
  Listen(Service<Screen>().resized, [this] { FitScreen(); });
  Object().GetOrAdd<Panel>();
}

int32_t UiRoot::ActiveHeight() const {
  const Vector2 screen = Service<Screen>().Size();
  // With a least width of 960, a screen of 600 by 800 needs 960 * 800 / 600 = 1280 units of
  // height, which wins over 720.
  return std::max(activeHeight_, CeilToInt(static_cast<double>(leastWidth_) * screen.y / screen.x));
}

void UiRoot::SetActiveHeight(int32_t height) {
  // At least 1, since the scale is divided by it.
  activeHeight_ = std::max(height, 1);
  FitScreen();
}

void UiRoot::FitScreen() {
  const float scale = 2.0f / ActiveHeight();
  Object().SetLocalScale({scale, scale, scale});
}

float UiRoot::PixelsPerUnit() const {
  return Service<Screen>().Size().y / ActiveHeight();
}

// Rounded up, so that what fills it leaves no gap.
int32_t UiRoot::FixedWidth() const {
  const Vector2 screen = Service<Screen>().Size();
  return CeilToInt(static_cast<double>(ActiveHeight()) * screen.x / screen.y);
}

Vector2 UiRoot::FromScreen(Vector2 pixels, const SceneObject& object) const {
  Layout::Settle(object);
  // On a screen of 1920 by 1080 with 720 units, a unit is 1.5 pixels: x 1110 lies 150 pixels right
  // of the centre, which makes 100 units.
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
  settings.Add("leastWidth", leastWidth_);
}

REGISTER_ELEMENT(UiRoot, "root");

}  // namespace vorn

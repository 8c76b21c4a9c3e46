/*
 * Decides whether a pixel hits an object's widget, enlarged by its reach. While enabled, an area
 * stands in the TouchRouter's list, which the router searches for the topmost hit. PointAtPixel
 * brings the pixel into the object's space by way of its UiRoot.
 */
#include "engine/widgets/touch/touch_area.h"

#include "engine/templates/settings.h"
#include "engine/widgets/layout/layout.h"
#include "engine/widgets/panels/draw_order.h"
#include "engine/widgets/touch/touch_router.h"
#include "engine/widgets/ui_root.h"
#include "engine/widgets/widget.h"

namespace vorn {
namespace {

Rect AreaAsLaidOut(const TouchArea& area) {
  const Widget* widget = area.Object().Get<Widget>();
  if (!widget) return {};
  const Insets& reach = area.reach;
  // Negative insets enlarge: a reach of 10 on the left and right makes a width of 40 into 60.
  return Inset(widget->RectAsLaidOut(), {-reach.left, -reach.top, -reach.right, -reach.bottom});
}

}  // namespace

void TouchArea::Declare(Settings& settings) {
  Component::Declare(settings);
  settings.Add("reach", reach);
}

void TouchArea::OnRead(Reading& /*reading*/) {
  if (!Object().Get<Widget>()) throw Mistake("a TouchArea needs a widget");
}

void TouchArea::OnEnabled() {
  // Enabled again, it counts as new, and the router may refuse a quick press on it.
  seenSince_.reset();
  Service<TouchRouter>().areas_.push_back(this);
}

void TouchArea::OnDisabled() {
  std::erase(Service<TouchRouter>().areas_, this);
}

Rect TouchArea::Area() const {
  Layout::Settle(Object());
  return AreaAsLaidOut(*this);
}

bool TouchArea::IsHitAt(Vector2 pixel) const {
  const SceneObject& object = Object();
  // A yes skips the tests for the rectangle and for clipping; after a no the widget's own
  // rectangle is still tried.
  if (isShownAt && isShownAt(pixel)) return !IsInHiddenPanel(object);
  const auto point = PointAtPixel(object, pixel);  // which lays it out
  return point && AreaAsLaidOut(*this).Contains(*point) && !IsInHiddenPanel(object) &&
         !IsClippedAway(object, object.LocalToWorld().TransformPoint(ToVector3(*point)));
}

REGISTER_COMPONENT(TouchArea);

std::optional<Vector2> PointAtPixel(const SceneObject& object, Vector2 pixel) {
  const UiRoot* root = UiRoot::Of(object);
  const Vector3 scale = object.Scale();
  // A scale of zero cannot be undone, so no single point would belong to the pixel.
  if (!root || scale.x == 0 || scale.y == 0) return std::nullopt;
  return root->FromScreen(pixel, object);
}

}  // namespace vorn

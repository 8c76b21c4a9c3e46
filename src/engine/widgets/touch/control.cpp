/*
 * Base for components that hear the touches on their own widget: creation adds the TouchArea,
 * reading fails without a widget, and helpers turn the current touch into a point or lay a widget
 * over a rectangle.
 */
#include "engine/widgets/touch/control.h"

#include "engine/templates/settings.h"
#include "engine/widgets/touch/touch_area.h"
#include "engine/widgets/touch/touch_router.h"
#include "engine/widgets/widget.h"
#include "foundation/math/rounding.h"

namespace vorn {

void Control::OnRead(Reading& /*reading*/) {
  OwnWidget();
}

Widget& Control::OwnWidget() const {
  if (Widget* widget = Object().Get<Widget>()) return *widget;
  throw Mistake("a " + ClassName() + " needs a widget");
}

std::optional<Vector2> Control::TouchIn(const SceneObject& object) {
  const RoutedTouch* touch = Service<TouchRouter>().Current();
  return touch ? PointAtPixel(object, touch->position) : std::nullopt;
}

void Control::PlaceOver(Widget& widget, const Rect& rect) {
  widget.SetSize(RoundToInt(rect.width), RoundToInt(rect.height));
  // The position is where the pivot falls: with the pivot in the middle, x 10 and width 100 give
  // 60.
  widget.Object().SetLocalPosition(ToVector3(PointOf(rect, FractionOf(widget.GetPivot()))));
}

void Control::OnCreated() {
  Object().GetOrAdd<TouchArea>();
}

}  // namespace vorn

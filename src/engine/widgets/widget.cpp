/*
 * Holds a widget's size, pivot and look, and remembers what was measured and filled until a change
 * makes it out of date. Setters mark that through Redraw or Resize; LocalRect lets Layout settle
 * the object before it reads the size, and FillIfDue refills the geometry when needed. Comparing
 * positions with laidOutAt_ tells whether the object still stands where the layout put it.
 */
#include "engine/widgets/widget.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "engine/templates/settings.h"
#include "engine/widgets/layout/layout.h"
#include "engine/widgets/panels/draw_order.h"
#include "engine/widgets/panels/panel.h"

namespace vorn {

Rect Widget::LocalRect() const {
  Layout::Settle(Object());
  return RectAsLaidOut();
}

Rect Widget::RectAsLaidOut() const {
  const Vector2 pivot = FractionOf(pivot_);
  return {-pivot.x * size_.x, -pivot.y * size_.y, size_.x, size_.y};
}

void Widget::SetSize(int32_t width, int32_t height) {
  if (width == width_ && height == height_) return;
  width_ = width;
  height_ = height;
  Resize();
  if (!sizeChanged.HasSubscribers()) return;
  Layout::Settle(Object());
  TellSize();
}

void Widget::GoToSlot() {
  SceneObject& object = Object();
  if (ToVector2(object.LocalPosition()) != laidOutAt_) return;
  laidOutAt_ = slot_;
  object.SetLocalPosition(ToVector3(slot_, object.LocalPosition().z));
}

void Widget::TellSize() {
  // toldSize_ is updated before the event is raised, so a subscriber that leads back here is told
  // only of a further change.
  if (std::exchange(toldSize_, size_) != size_) sizeChanged.Raise();
}

void Widget::SetPivot(Pivot pivot) {
  SceneObject& object = Object();
  // Taken before pivot_ changes, since LocalRect depends on it: for 100 by 40, going from
  // fractions (0.5, 0.5) to (0, 0) gives a shift of (-50, -20).
  const Vector3 shift = ToVector3(PointOf(LocalRect(), FractionOf(pivot)));
  const bool whereLaidOut = ToVector2(object.LocalPosition()) == laidOutAt_;
  pivot_ = pivot;
  object.SetLocalPosition(object.LocalPosition() +
                          object.LocalRotation() * Scaled(shift, object.LocalScale()));
  if (whereLaidOut) laidOutAt_ = ToVector2(object.LocalPosition());
  Resize();
}

void Widget::SetWishes(const LayoutWishes& wishes) {
  wishes_ = wishes;
  Resize();
}

void Widget::SetColor(Color color) {
  if (std::exchange(color_, color) != color) Redraw();
}

float Widget::FinalAlpha() const {
  return FinalAlphaOf(Object());
}

int32_t Widget::Depth() const {
  if (depth_) return *depth_;
  // The climb ends at an object that holds a panel, so depth isn't inherited from one panel into
  // another.
  for (const SceneObject* object = &Object(); object->Parent() && !object->Get<Panel>();) {
    object = object->Parent();
    if (const Widget* above = object->Get<Widget>()) return above->Depth();
  }
  return 0;
}

Panel* Widget::GetPanel() const {
  return Object().GetInParents<Panel>();
}

void Widget::Resize() {
  Redraw();
  ForgetMeasures();
}

void Widget::ForgetMeasures() {
  natural_ = {};
  // Sizes further up may rest on this one; the first ancestor without a widget ends the chain.
  for (const SceneObject* object = Object().Parent(); object; object = object->Parent()) {
    const Widget* above = object->Get<Widget>();
    if (!above) break;
    above->natural_ = {};
  }
}

void Widget::FillIfDue(float pixelsPerUnit) {
  const Rect rect = RectAsLaidOut();
  if (filled_ && rect == filledRect_ && pixelsPerUnit == geometry_.pixelsPerUnit && !IsStale())
    return;
  static uint64_t fills = 0;
  fill_ = ++fills;
  // Set before Fill, so that a Redraw called from within it still leads to another filling.
  filled_ = true;
  filledRect_ = rect;
  geometry_.Clear();
  geometry_.pixelsPerUnit = pixelsPerUnit;
  Fill(geometry_, rect);
}

float Widget::WantedWidth() const {
  // A set size, 0 included, is returned without applying the limits.
  if (const int32_t set = FixedWidth(); set >= 0) return set;
  const Layout::Measuring measuring(*this);
  if (!natural_.width) natural_.width = std::ceil(NaturalWidth());
  return wishes_.LimitWidth(*natural_.width);
}

float Widget::WantedHeight(float width) const {
  if (const int32_t set = FixedHeight(); set >= 0) return set;
  const Layout::Measuring measuring(*this);
  auto& kept = natural_.heightForWidth;
  // Only the last width is kept: asking for 200, 300 and 200 again measures three times.
  if (!kept || kept->x != width) kept = {width, std::ceil(NaturalHeight(width))};
  return wishes_.LimitHeight(kept->y);
}

void Widget::Declare(Settings& settings) {
  Component::Declare(settings);
  settings.Add("width", width_);
  settings.Add("height", height_);
  settings.Add("pivot", pivot_);
  settings.Add("color", color_);
  settings.Add("alpha", alpha_);
  settings.Add("depth", depth_);
  wishes_.Declare(settings);
  settings.Add("laidOutAt", laidOutAt_);  // so that the copy of a live widget is laid out too
}

REGISTER_ELEMENT(Widget, "widget");

}  // namespace vorn

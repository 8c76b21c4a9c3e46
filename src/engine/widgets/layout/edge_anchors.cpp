/*
 * Keeps the edges of a widget, or of a panel's clip rectangle, at points on other objects. When
 * layout runs Follow, Anchored settles each edge's target, brings its rectangle into the space of
 * the result and reads one coordinate from it. AnchorAxis then turns the two ends of an axis into
 * a start and a length. With eachFrame off, Follow acts only while due_ is set, which AnchorAll
 * and Update see to.
 */
#include "engine/widgets/layout/edge_anchors.h"

#include <algorithm>
#include <utility>

#include "engine/templates/settings.h"
#include "engine/widgets/bounds.h"
#include "engine/widgets/panels/panel.h"
#include "engine/widgets/text/label.h"
#include "engine/widgets/widget.h"
#include "foundation/math/rounding.h"

namespace vorn {
namespace {

// With one end tied it keeps its length.
void AnchorAxis(float& start, float& length, std::optional<float> low, std::optional<float> high) {
  // Ends that cross give length 0, not a negative one. With only the high end at 50 and a length
  // of 30, the start is 20.
  if (low && high) length = std::max(*high - *low, 0.0f);
  start = low ? *low : high ? *high - length : start;
}

}  // namespace

Rect AnchorRectOf(const SceneObject& target) {
  // Settled first, so the rectangles read below are up to date.
  const Rect room = Layout::Settle(target);
  if (const Label* label = target.Get<Label>()) return label->TextRect();
  if (target.Get<Widget>()) return room;
  const Panel* panel = target.Get<Panel>();
  return !panel ? Rect() : panel->Clips() ? panel->ClipRect() : room;
}

void EdgeAnchors::AnchorAll(SceneObject* target, const Insets& margin) {
  left = {target, 0, margin.left};
  bottom = {target, 0, margin.bottom};
  // Offsets count to the right and up, so a margin of 8 is 8 on the left and bottom but -8 here.
  right = {target, 1, -margin.right};
  top = {target, 1, -margin.top};
  due_ = true;
}

void EdgeAnchors::Update() {
  due_ = true;
  Layout::Settle(Object());
}

Rect EdgeAnchors::Anchored(Rect rect, const SceneObject* space) const {
  const auto along = [&](const Edge& edge, float Vector2::*axis) -> std::optional<float> {
    if (!edge.target) return std::nullopt;
    const Rect own = AnchorRectOf(*edge.target);
    const Rect target = Transformed(own, SpaceBetween(*edge.target, space));
    return PointOf(target, {edge.fraction, edge.fraction}).*axis + edge.offset;
  };
  AnchorAxis(rect.x, rect.width, along(left, &Vector2::x), along(right, &Vector2::x));
  AnchorAxis(rect.y, rect.height, along(bottom, &Vector2::y), along(top, &Vector2::y));
  return rect;
}

void EdgeAnchors::Follow() {
  // The flag is cleared even when eachFrame is on, because the exchange comes first.
  if (!std::exchange(due_, false) && !eachFrame) return;
  SceneObject& object = Object();
  Widget* widget = object.Get<Widget>();
  if (!widget) {
    if (Panel* panel = object.Get<Panel>())
      panel->SetClipRect(Anchored(panel->ClipRect(), &object));
    return;
  }
  // The width first, since the height of a text follows it.
  const auto anchored = [&] {
    const Rect rect = widget->LocalRect();
    const Vector2 position = ToVector2(object.LocalPosition());
    // Moved by the object's position into its parent's space, where SetLocalPosition works.
    return Anchored(Rect::Between(rect.Min() + position, rect.Max() + position), object.Parent());
  };
  // Anchored anew for each step, since a new size changes LocalRect. With one end tied, the size
  // is left alone.
  if (left.target && right.target) widget->SetWidth(RoundToInt(anchored().width));
  if (bottom.target && top.target) widget->SetHeight(RoundToInt(anchored().height));
  const Vector2 position = PointOf(anchored(), FractionOf(widget->GetPivot()));
  object.SetLocalPosition(ToVector3(position, object.LocalPosition().z));
}

void EdgeAnchors::Edge::Declare(Settings& settings) {
  settings.Add("target", target);
  settings.Add("fraction", fraction);
  settings.Add("offset", offset);
}

void EdgeAnchors::Declare(Settings& settings) {
  Component::Declare(settings);
  settings.Add("target", all_);
  settings.Add("margin", margin_);
  settings.Add("left", left);
  settings.Add("bottom", bottom);
  settings.Add("right", right);
  settings.Add("top", top);
  settings.Add("eachFrame", eachFrame);
}

void EdgeAnchors::OnRead(Reading& /*reading*/) {
  // A single tied edge is enough for `target` and `margin` to be ignored.
  if (all_ && !left.target && !bottom.target && !right.target && !top.target) {
    AnchorAll(all_, margin_);
  }
}

REGISTER_COMPONENT(EdgeAnchors);

}  // namespace vorn

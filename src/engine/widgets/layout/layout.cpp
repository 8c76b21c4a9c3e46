/*
 * Settles objects from the top down: a widget needs its parent's rectangle before it can have its
 * own. Settle climbs to the root and comes back along one branch, while SettleChildren goes on
 * into everything below. On the way a Box hands slots to its children, PutAt serves widgets with a
 * place, and SettleAlone moves the widget to its slot and then runs the object's rules. Put is
 * where a size and a slot are finally worked out.
 */
#include "engine/widgets/layout/layout.h"

#include <array>
#include <cmath>
#include <utility>
#include <vector>

#include "engine/widgets/layout/box.h"
#include "engine/widgets/widget.h"

namespace vorn {
namespace {

// From the start of the room, when so much of it is spare.
float OffsetFor(Align align, float spare) {
  // A stretched widget that doesn't fill the room, because of a limit or a set size, is centered
  // too: 80 wide in 100 starts at 10.
  return align == Align::kStart ? 0 : align == Align::kEnd ? spare : std::floor(spare / 2);
}

// Shared by all nested Measuring objects, so layout has to stay on one thread.
int measuringNow = 0;
std::vector<const Widget*> inactiveMeasured;

}  // namespace

void LayoutRule::FollowOnce() {
  // A rule that is reached again through its own targets returns here and leaves the flag to the
  // outer call.
  if (!IsEnabled() || std::exchange(following_, true)) return;
  try {
    Follow();
  } catch (...) {
    // Otherwise a rule that threw once would never run again.
    following_ = false;
    throw;
  }
  following_ = false;
}

Layout::Measuring::Measuring(const Widget& widget) {
  ++measuringNow;
  if (!widget.IsActiveAndEnabled()) inactiveMeasured.push_back(&widget);
}

Layout::Measuring::~Measuring() {
  if (--measuringNow > 0) return;
  // This also forgets where a box last arranged its children.
  for (const Widget* widget : inactiveMeasured) widget->natural_ = {};
  inactiveMeasured.clear();
}

Rect Layout::Settle(const SceneObject& object) {
  Widget* widget = object.Get<Widget>();
  // One that is hidden, or is just being created, may have changed without telling.
  if (widget && !widget->IsActiveAndEnabled()) widget->ForgetMeasures();
  const SceneObject* parent = object.Parent();
  const Rect room = parent ? Settle(*parent) : Rect();
  Box* box = parent ? parent->Get<Box>() : nullptr;
  // The box must hand out the slots before SettleAlone sends the widget to its own.
  if (box) box->ArrangeIfDue(Inactive::kSkip);
  return SettleAlone(object, widget, room, box != nullptr);
}

void Layout::SettleSubtree(const SceneObject& object, Inactive inactive) {
  SettleChildren(object, object.Get<Widget>(), Settle(object), inactive);
}

// Its own rules have the last word.
Rect Layout::SettleAlone(const SceneObject& object, Widget* widget, const Rect& room, bool inBox) {
  if (widget) {
    // Inside a box an empty place means that the box has already given the slot. It differs from
    // kFree, so GoToSlot still runs below.
    const std::optional<Place> place =
        inBox ? widget->wishes_.place : widget->wishes_.place.value_or(Place::kFree);
    if (place) PutAt(*widget, *place, room);
    if (place != Place::kFree) widget->GoToSlot();
  }
  // Goes by index and reads the size each time, so the loop holds if a rule adds a component.
  for (size_t i = 0; i < object.Components().size(); ++i) {
    Component* component = object.Components()[i].get();
    if (component == widget) continue;  // it can't be a rule too, and each cast takes its time
    if (auto* rule = dynamic_cast<LayoutRule*>(component)) rule->FollowOnce();
  }
  return widget ? widget->RectAsLaidOut() : room;
}

void Layout::SettleChildren(const SceneObject& object, Widget* widget, const Rect& room,
                            Inactive inactive) {
  if (object.Children().empty()) return;
  auto* box = dynamic_cast<Box*>(widget);
  // Before the loop, as the children go to the slots that this gives them.
  if (box) box->ArrangeIfDue(inactive);
  for (size_t i = 0; i < object.Children().size(); ++i) {
    const SceneObject& child = *object.Children()[i];
    if (!child.IsActive() && inactive == Inactive::kSkip) continue;
    Widget* own = child.Get<Widget>();
    SettleChildren(child, own, SettleAlone(child, own, room, box != nullptr), inactive);
  }
}

void Layout::PutAt(Widget& widget, Place place, const Rect& room) {
  using enum Align;
  // Across and down for each place from kTopEdge on, in the order of the enum.
  static constexpr std::array<std::pair<Align, Align>, 5> kAlongEdges{{{kStretch, kStart},
                                                                       {kStart, kStretch},
                                                                       {kStretch, kStretch},
                                                                       {kEnd, kStretch},
                                                                       {kStretch, kEnd}}};
  const int index = static_cast<int>(place), firstEdge = static_cast<int>(Place::kTopEdge);
  if (place == Place::kFree) {
    const float width = widget.WantedWidth();
    // Only the size is given; the slot stays as it was and isn't used.
    widget.size_ = {width, widget.WantedHeight(width)};
  } else if (index < firstEdge) {
    // Relies on the order of both enums: kRight is 5, so 5 % 3 = 2 is kEnd across and 5 / 3 = 1 is
    // kCenter down.
    Put(widget, room, static_cast<Align>(index % 3), static_cast<Align>(index / 3));
  } else {
    Put(widget, room, kAlongEdges[index - firstEdge].first, kAlongEdges[index - firstEdge].second);
  }
}

float Layout::WidthIn(const Widget& widget, float room, Align align) {
  // A width that isn't stretched may be larger than the room.
  if (align != Align::kStretch || widget.FixedWidth() >= 0) return widget.WantedWidth();
  return widget.wishes_.LimitWidth(room - widget.wishes_.margin.Sum().x);
}

void Layout::Put(Widget& widget, const Rect& room, Align across, Align down) {
  const Rect inner = Inset(room, widget.wishes_.margin);
  const float width = std::floor(WidthIn(widget, room.width, across));
  const bool stretched = down == Align::kStretch && widget.FixedHeight() < 0;
  const float height =
      std::floor(stretched ? widget.wishes_.LimitHeight(inner.height) : widget.WantedHeight(width));
  widget.size_ = {width, height};
  // `down` is counted from the top. In a room from 0 to 100, a height of 30 gives y = 70 at kStart
  // and 0 at kEnd.
  const Rect rect{inner.x + OffsetFor(across, inner.width - width),
                  inner.Max().y - height - OffsetFor(down, inner.height - height), width, height};
  // The slot is the place of the pivot, not of a corner.
  widget.slot_ = PointOf(rect, FractionOf(widget.pivot_));
}

}  // namespace vorn

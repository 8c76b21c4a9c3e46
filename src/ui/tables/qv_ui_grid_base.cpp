/*
 * Keeps the cells of a list in one box, and turns the scroll view's offsets into a single distance
 * along the list, whichever way it runs. The settings are checked once they are read, so that
 * Holder() has a box afterwards. What measures or moves along the list dereferences View(), so a
 * list that may lack one has to test for it first.
 */
#include "ui/tables/qv_ui_grid_base.h"

#include "engine/scene/scene_object_utils.h"
#include "engine/templates/settings.h"
#include "engine/widgets/bounds.h"
#include "engine/widgets/controls/scroll_view.h"
#include "engine/widgets/layout/box.h"
#include "engine/widgets/layout/layout.h"
#include "engine/widgets/ui_utils.h"
#include "foundation/math/rounding.h"

namespace vorn {

void QVUIGridBase::Declare(Settings& settings) {
  Component::Declare(settings);
  settings.Add("cell", cell);
  settings.Add("inverted", inverted);
  settings.Add("cells", holder_);
  settings.Add("emptyNote", emptyNote_);
  settings.Add("centreIfFits", centreIfFits_);
}

// Ids are found anywhere in a file, but one outside this object belongs to another list.
void QVUIGridBase::OnRead(Reading& /*reading*/) {
  if (emptyNote_ && !emptyNote_->IsWithin(Object())) emptyNote_ = nullptr;
  // A list that names no box, or one outside itself, falls back on the box of its own object.
  if (!holder_ || !holder_->Object().IsWithin(Object())) holder_ = Object().Get<Box>();
  if (!holder_)
    throw Mistake("a " + ClassName() + " needs a row, a column or a grid for its cells");
}

void QVUIGridBase::OnCreated() {
  if (centreIfFits_ && View()) View()->contentPivot = Pivot::kCenter;
}

// ---- Cells ----

const ObjectTemplate& QVUIGridBase::CellTemplate() const {
  if (!cell) throw Mistake(Object().Path() + " doesn't say what its \"cell\" is");
  return *cell;
}

SceneObject& QVUIGridBase::NewCell(const ObjectTemplate& from) {
  const Widget* widget = from.Root().Get<Widget>();
  // DestroyCells takes a child with a place for the holder's own, so such a cell would never be
  // removed.
  if (!widget || widget->Wishes().place) {
    throw Mistake("the cell \"" + from.Name() + "\" must be a widget without a place of its own");
  }
  return UIUtils::AddChild(Holder().Object(), from);
}

// Hidden, they take no room for the rest of the frame. What has a place is the holder's own.
void QVUIGridBase::DestroyCells() {
  const SceneObject::List& children = Holder().Object().Children();
  for (size_t i = 0; i < children.size(); ++i) {
    SceneObject& child = *children[i];
    const Widget* widget = child.Get<Widget>();
    if (!widget || widget->Wishes().place) continue;
    child.SetActive(false);
    child.Destroy();
  }
}

void QVUIGridBase::ShowEmptyNote(bool shown) {
  SceneObjectUtils::SetActiveIfExists(emptyNote_, shown);
}

// ---- Scrolling ----

ScrollView* QVUIGridBase::View() const {
  ScrollView* view = Holder().Object().GetInParents<ScrollView>();
  // A list that doesn't scroll may lie inside a larger scroll view, which isn't its to move.
  return view && view->Object().IsWithin(Object()) ? view : nullptr;
}

void QVUIGridBase::ScrollToIndex(int32_t index, float strength) {
  // Tested before mirroring: in an inverted list of 5, index -1 would become position 5.
  if (index >= 0) ScrollToCell(Mirrored(index), 0.5f, strength);
}

bool QVUIGridBase::IsScrollNearBeginning(float range) const {
  // A list that doesn't scroll counts as being at its beginning.
  return !View() || Scrolled() - SpanOf(View()->ContentBounds()).start < range;
}

void QVUIGridBase::ScrollWithin(float scrolled, float strength) {
  ScrollView& view = *View();
  const Vector2 offset = view.Within(OffsetAt(Round(scrolled)));
  strength > 0 ? view.SpringTo(offset, strength) : view.SetOffset(offset);
}

float QVUIGridBase::ScrolledToCentre(const SceneObject& object, float point) const {
  const Span span = SpanOf(WidgetBounds(object, View()->Object()));
  // A cell from 300 to 400, with a point of 0.5 in a view 200 long, gives 350 - 100 = 250.
  return Lerp(span.start, span.end, point) - ViewLength() / 2;
}

// ---- Between the view's space and the way along the list ----

bool QVUIGridBase::IsHorizontal() const {
  return View()->direction == ScrollView::Direction::kHorizontal;
}

Rect QVUIGridBase::Frame() const {
  return Layout::Settle(View()->Object());
}

float QVUIGridBase::Scrolled() const {
  // Going 50 along the list is an offset of -50 in x, but of 50 in y.
  return IsHorizontal() ? -View()->Offset().x : View()->Offset().y;
}

Vector2 QVUIGridBase::OffsetAt(float scrolled) const {
  const Vector2 now = View()->Offset();
  return IsHorizontal() ? Vector2{-scrolled, now.y} : Vector2{now.x, scrolled};
}

QVUIGridBase::Span QVUIGridBase::SpanOf(const Rect& inView) const {
  const Rect frame = Frame();
  if (IsHorizontal()) return {inView.x - frame.x, inView.Max().x - frame.x};
  // y grows upwards and the span downwards: with the frame's top at 100, a rectangle from y 20 to
  // 60 spans 40 to 80.
  return {frame.Max().y - inView.Max().y, frame.Max().y - inView.y};
}

// The way back from SpanOf along the list; across it, the rectangle fills the frame.
Rect QVUIGridBase::RectOf(Span span) const {
  const Rect frame = Frame();
  const float length = span.end - span.start;
  if (IsHorizontal()) return {frame.x + span.start, frame.y, length, frame.height};
  return {frame.x, frame.Max().y - span.end, frame.width, length};
}

}  // namespace vorn

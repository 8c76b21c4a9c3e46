/*
 * Works out how long a box's children want to be and puts them one after another, or one over
 * another. Measured gives each child a length, a least length and a share of the spare room; from
 * these come the box's natural size and, in Arrange, the cells. Share fits the lengths into the
 * room, both when a row asks for its height and when it is arranged, so that the two agree. Layout
 * calls ArrangeIfDue before it moves the children, and Layout::Put then gives them their sizes and
 * slots.
 */
#include "engine/widgets/layout/box.h"

#include <algorithm>
#include <cmath>

#include "engine/templates/settings.h"
#include "engine/widgets/layout/layout.h"

namespace vorn {

// So that whoever is created after it finds everything in its place.
void Box::OnCreated() {
  // A box inside another can wait, as settling the outer one's subtree goes through it too.
  const SceneObject* parent = Object().Parent();
  if (!parent || !parent->GetInParents<Box>()) Layout::SettleSubtree(Object());
}

// ---- Measuring ----

Box::Items Box::Children() const {
  Items items;
  for (const auto& child : Object().Children()) {
    Widget* widget = child->Get<Widget>();
    // Hidden children stay in the list, so that Arrange can place them. Whoever adds up lengths
    // must therefore check `shown`.
    if (widget && !widget->wishes_.place) items.push_back({widget, child->IsActive()});
  }
  return items;
}

Box::Items Box::Measured(float innerWidth) const {
  const bool isRow = flow_ == Flow::kRow;
  Items items = Children();
  for (Item& item : items) {
    const Widget& child = *item.widget;
    const LayoutWishes& wishes = child.wishes_;
    const Vector2 margins = wishes.margin.Sum();
    // The length of a column's child depends on the inner width, since a text gets taller as it
    // gets narrower. In a row the inner width isn't used.
    item.length = isRow ? WidthOf(child) : HeightInCell(child, innerWidth);
    const bool isSet = (isRow ? child.FixedWidth() : child.FixedHeight()) >= 0;
    const float least = isRow ? wishes.minWidth + margins.x : wishes.minHeight + margins.y;
    // A set size neither grows nor shrinks: its share is 0 and its least is its length.
    item.grow = isSet || !item.shown ? 0 : std::max(wishes.grow, 0.0f);
    // An elastic child that wants 100, with a minWidth of 40 and margins of 5 on both sides, has
    // length 110 and least 50.
    item.least = isSet || !(child.IsElastic() || item.grow > 0) ? item.length : least;
  }
  return items;
}

Align Box::AlignOf(const Widget& child) const {
  // The child's own alignSelf wins, even a stretch for one that isn't elastic.
  const bool keepsShape = align_ == Align::kStretch && !child.IsElastic();
  return child.wishes_.alignSelf.value_or(keepsShape ? Align::kCenter : align_);
}

// In a column or a box, what is too wide is squeezed.
Align Box::AcrossFor(const Widget& child, float innerWidth) const {
  // Stretching brings the child down to the cell less its margin, though a set width or minWidth
  // still holds. One that isn't elastic juts out.
  return WidthOf(child) > innerWidth && child.IsElastic() ? Align::kStretch : AlignOf(child);
}

float Box::WidthOf(const Widget& child) {
  return child.WantedWidth() + child.wishes_.margin.Sum().x;
}

float Box::HeightInCell(const Widget& child, float cellWidth) const {
  return HeightWithMargins(child, cellWidth, AcrossFor(child, cellWidth));
}

float Box::HeightWithMargins(const Widget& child, float room, Align across) const {
  // Rounded down just as Layout::Put does it, so the height is measured for the width that the
  // child will get.
  return child.WantedHeight(std::floor(Layout::WidthIn(child, room, across))) +
         child.wishes_.margin.Sum().y;
}

float Box::Gaps(const Items& items) const {
  // The count is signed, so with nothing shown -1 becomes 0.
  return gap_ * std::max<ptrdiff_t>(std::ranges::count(items, true, &Item::shown) - 1, 0);
}

// The growing ones are as long as their shares say, and none is shorter than it needs.
float Box::NaturalLength(const Items& items) const {
  float fixed = Gaps(items), shares = 0, lengthOfShare = 0;
  for (const Item& item : items) {
    if (item.grow > 0) {
      fixed += item.least;
      shares += item.grow;
      // The neediest item sets the length of one share. With least 0, lengths 60 and 50 and shares
      // 1 and 2, it is max(60, 25) = 60, so they take 180 together.
      lengthOfShare = std::max(lengthOfShare, (item.length - item.least) / item.grow);
    } else if (item.shown) {
      fixed += item.length;
    }
  }
  return fixed + shares * lengthOfShare;
}

// Fits the items into the length, in whole units. Gives what is left of it.
float Box::Share(Items& items, float length) const {
  float spare = length - Gaps(items), shares = 0, give = 0;
  for (Item& item : items) {
    if (!item.shown) continue;
    // Growing items start from their least, so they add nothing to `give`. Only the others can be
    // squeezed.
    if (item.grow > 0) item.length = item.least;
    spare -= item.length;
    shares += item.grow;
    give += item.length - item.least;
  }
  const bool growing = spare >= 0;
  float weights = growing ? shares : give;
  // Even the least lengths don't fit. Lengths 80 and 60, both with least 50, in 90 without a gap:
  // spare is -50 and give 40, so both become 50 and -10 is returned.
  if (!growing && -spare > give) {
    for (Item& item : items) item.length = item.shown ? item.least : item.length;
    return spare + give;
  }
  for (Item& item : items) {
    const float weight = growing ? item.grow : item.length - item.least;
    if (!item.shown || weight <= 0) continue;
    // Each takes its part of what is still left, so rounding errors don't pile up: 10 over three
    // equal shares gives 3, 4 and 3.
    const float part = std::round(spare * weight / weights);
    item.length += part;
    spare -= part;
    weights -= weight;
  }
  return spare;
}

float Box::NaturalWidth() const {
  // The 0 has no effect, since a row's lengths don't depend on it.
  if (flow_ == Flow::kRow) return NaturalLength(Measured(0)) + padding_.Sum().x;
  float widest = 0;
  for (const Item& item : Children()) {
    if (item.shown) widest = std::max(widest, WidthOf(*item.widget));
  }
  return widest + padding_.Sum().x;
}

float Box::NaturalHeight(float width) const {
  const float innerWidth = width - padding_.Sum().x;
  Items items = Measured(innerWidth);
  if (flow_ == Flow::kColumn) return NaturalLength(items) + padding_.Sum().y;
  const bool isRow = flow_ == Flow::kRow;
  // The widths must be shared out first, as each child's height follows from the width it ends up
  // with.
  if (isRow) Share(items, innerWidth);
  float tallest = 0;
  for (const Item& item : items) {
    if (!item.shown) continue;
    tallest =
        std::max(tallest, isRow ? HeightWithMargins(*item.widget, item.length, Align::kStretch)
                                : item.length);
  }
  return tallest + padding_.Sum().y;
}

// ---- Placing ----

void Box::PutInCell(Widget& child, const Rect& cell) const {
  Layout::Put(child, cell, AcrossFor(child, cell.width), AlignOf(child));
}

// What is hidden may change without telling.
void Box::ArrangeIfDue(Inactive inactive) {
  std::optional<Rect>& arrangedIn = natural_.childrenArrangedIn;
  // The last rectangle is kept in natural_, so resetting the measures makes the box due again.
  if (arrangedIn == RectAsLaidOut() && IsActiveAndEnabled() && inactive == Inactive::kSkip) return;
  arrangedIn = RectAsLaidOut();
  const Layout::Measuring measuring(*this);
  Arrange();
}

// A hidden child gets the size and the place that it would have if it were shown alone there.
void Box::Arrange() {
  const Rect inner = Inset(RectAsLaidOut(), padding_);
  if (flow_ == Flow::kOver) {
    for (const Item& item : Children()) PutInCell(*item.widget, inner);
    return;
  }
  const bool isRow = flow_ == Flow::kRow;
  Items items = Measured(inner.width);
  const float spare = Share(items, isRow ? inner.width : inner.height);
  const auto gaps = std::ranges::count(items, true, &Item::shown) - 1;
  // With a single child there is no gap to widen, and spare / gaps would divide by 0.
  const bool spreads = justify_ == Justify::kSpread && gaps > 0 && spare > 0;
  const float step = gap_ + (spreads ? spare / gaps : 0);
  // When the children don't fit, spare is below 0: with kEnd they jut out at the start, with
  // kCenter at both ends.
  float along = justify_ == Justify::kEnd ? spare : justify_ == Justify::kCenter ? spare / 2 : 0;
  for (const Item& item : items) {
    Widget& child = *item.widget;
    // Only the start is rounded, while `along` keeps its fraction, so the error doesn't grow from
    // child to child.
    const float start = std::round(along);
    if (isRow) {
      Layout::Put(child, {inner.x + start, inner.y, item.length, inner.height}, Align::kStretch,
                  AlignOf(child));
    } else {
      // Y points up, so a column counts down from the top edge.
      Layout::Put(child, {inner.x, inner.Max().y - start - item.length, inner.width, item.length},
                  AcrossFor(child, inner.width), Align::kStretch);
    }
    if (item.shown) along += item.length + step;
  }
}

void Box::Declare(Settings& settings) {
  Sprite::Declare(settings);
  settings.Add("gap", gap_);
  settings.Add("padding", padding_);
  settings.Add("align", align_);
  settings.Add("justify", justify_);
}

REGISTER_ELEMENT(Box, "stack");
REGISTER_ELEMENT(Row, "row");
REGISTER_ELEMENT(Column, "column");

}  // namespace vorn

/*
 * Turns presses, drags and wheel notches on the surrounding widget into movement of the panel's
 * own object. A ScrollFeeder on that widget hands them to Press, Drag and Scroll, which leave a
 * drag, a spring towards a target or a gliding velocity behind. OnAnimate carries on the first of
 * these that applies in each frame, and ComeToRest picks the place to settle after a release or a
 * glide. The limits come from OffsetRange, which is worked out anew from the content and the clip
 * rectangle at each call.
 */
#include "engine/widgets/controls/scroll_view.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "engine/templates/settings.h"
#include "engine/tweens/tween.h"
#include "engine/widgets/bounds.h"
#include "engine/widgets/touch/touch_area.h"
#include "engine/widgets/touch/touch_listener.h"
#include "engine/widgets/widget.h"

namespace vorn {
namespace {

constexpr float kGlideFriction = 4;    // [1/s]
constexpr float kStandingSpeed = 20;   // [units/s]
constexpr float kArrivalRange = 0.5f;  // [units]

// On the widget that the view is in, which stays where it is.
class ScrollFeeder : public Component, public DragCatcher {
 public:
  void Press(bool down) override {
    if (ScrollView* view = View()) view->Press(down);
  }
  bool Wants(Vector2 movement) const override {
    const ScrollView* view = View();
    // Takes movements within 45 degrees of the view's direction. For a vertical view (3, 4) gives
    // 2 * 16 >= 25 and is wanted, while (4, 3) gives 2 * 9 < 25 and is not.
    return view && 2 * SqrMagnitude(view->Allowed(movement)) >= SqrMagnitude(movement);
  }
  void Drag(Vector2 fromPixel, Vector2 toPixel) override {
    const auto from = PointAtPixel(Object(), fromPixel), to = PointAtPixel(Object(), toPixel);
    if (ScrollView* view = View(); view && from && to) view->Drag(*to - *from);
  }
  void Scroll(float notches) override {
    if (ScrollView* view = View()) view->Scroll(notches);
  }

  void Declare(Settings& settings) override { settings.Add("view", fed); }

  Handle<ScrollView> fed;

 private:
  ScrollView* View() const { return fed && fed->IsActiveAndEnabled() ? fed.Get() : nullptr; }
};

}  // namespace

void ScrollView::Declare(Settings& settings) {
  Panel::Declare(settings);
  settings.Add("direction", direction);
  settings.Add("contentPivot", contentPivot);
  settings.Add("keepWithin", keepWithin);
  settings.Add("dragWhileItFits", dragWhileItFits);
  settings.Add("momentum", momentum);
  settings.Add("elastic", elastic);
  settings.Add("centerOnChild", centerOnChild);
  settings.Add("wheelStep", wheelStep);
  settings.Add("fade", fade);
}

void ScrollView::OnCreated() {
  Panel::OnCreated();
  const Widget* frame = Object().Parent() ? Object().Parent()->GetInParents<Widget>() : nullptr;
  if (!frame) throw Mistake("a scroll view must be inside a widget");
  frame->Object().GetOrAdd<TouchArea>();
  // An existing feeder is reused, so the view created last under a frame is the one that gets its
  // touches.
  frame->Object().GetOrAdd<ScrollFeeder>().fed = this;
}

// The feeder passes nothing on to a disabled view, so the releases of fingers still down would be
// missed and the count of presses would stay too high. A spring is kept and goes on later.
void ScrollView::OnDisabled() {
  presses_ = 0;
  dragging_ = false;
  velocity_ = {};
}

// ---- Where it is ----

void ScrollView::SetOffset(Vector2 offset) {
  spring_.reset();
  velocity_ = {};
  Object().SetLocalPosition(ToVector3(offset, Object().LocalPosition().z));
}

// Leaves the velocity alone and moves a spring's target along, so that a drag, glide or spring
// continues from the new place.
void ScrollView::Shift(Vector2 way) {
  Move(way);
  if (spring_) spring_->target = Within(spring_->target + way);
}

void ScrollView::Move(Vector2 movement) {
  Object().SetLocalPosition(Object().LocalPosition() + ToVector3(movement));
}

Rect ScrollView::ContentBounds() const {
  return contentBounds_ ? *contentBounds_ : WidgetBounds(Object());
}

Vector2 ScrollView::Allowed(Vector2 movement) const {
  return {direction == Direction::kVertical ? 0 : movement.x,
          direction == Direction::kHorizontal ? 0 : movement.y};
}

Vector2 ScrollView::Range::Clamp(Vector2 offset) const {
  return {std::clamp(offset.x, min.x, max.x), std::clamp(offset.y, min.y, max.y)};
}

// At `min` the upper right edges of content and view meet, at `max` the lower left ones. With y
// upwards, a view from -100 to 0 and content from -300 to 0 at offset 0 give 0 to 200.
ScrollView::Range ScrollView::OffsetRange() const {
  const Rect content = ContentBounds(), view = ClipRect();
  Range range{Offset() + view.Max() - content.Max(), Offset() + view.Min() - content.Min()};
  const Vector2 pivot = FractionOf(contentPivot);
  for (const auto axis : {&Vector2::x, &Vector2::y}) {
    float &min = range.min.*axis, &max = range.max.*axis;
    // Content smaller than the view turns the range around. It collapses to one offset, chosen by
    // the pivot, so that min <= max holds for Clamp and Progress.
    if (min > max) min = max = Lerp(max, min, pivot.*axis);
  }
  return range;
}

// Corrects only along the view's direction: a vertical view keeps its x even if that lies outside
// the range.
Vector2 ScrollView::Within(Vector2 offset) const {
  return offset + Allowed(OffsetRange().Clamp(offset) - offset);
}

bool ScrollView::Fits() const {
  const Range range = OffsetRange();
  return Magnitude(Allowed(range.max - range.min)) < kArrivalRange;
}

Vector2 ScrollView::WayWithin(Vector2 offset) const {
  return keepWithin && !centerOnChild ? Within(offset) - offset : Vector2();
}

Vector2 ScrollView::Progress() const {
  const Range range = OffsetRange();
  // Clamping first keeps the result from 0 to 1 while the content is pulled beyond its ends. An
  // axis without room to move gives 0.
  const Vector2 offset = range.Clamp(Offset()), span = range.max - range.min;
  return {span.x > 0 ? (range.max.x - offset.x) / span.x : 0,
          span.y > 0 ? (offset.y - range.min.y) / span.y : 0};
}

void ScrollView::SetProgress(Vector2 progress) {
  const Range range = OffsetRange();
  const Vector2 offset{Lerp(range.max.x, range.min.x, progress.x),
                       Lerp(range.min.y, range.max.y, progress.y)};
  SetOffset(Offset() + Allowed(offset - Offset()));
}

// ---- Moving by itself ----

void ScrollView::SpringTo(Vector2 offset, float strength, std::function<void()> arrived) {
  velocity_ = {};
  spring_ = {offset, strength, std::move(arrived)};
}

void ScrollView::ReturnWithin(bool atOnce) {
  const Vector2 within = Within(Offset());
  if (within == Offset()) return;
  atOnce ? SetOffset(within) : SpringTo(within);
}

// Both rectangles are in the view's space, so the distance between their centers is the movement
// that the offset needs.
Vector2 ScrollView::OffsetCentering(const SceneObject& child) const {
  return Offset() + Allowed(ClipRect().Center() - WidgetBounds(child, Object()).Center());
}

void ScrollView::CenterOn(const SceneObject& child) {
  SpringTo(OffsetCentering(child));
}

bool ScrollView::Reveal(const SceneObject& child) {
  const Rect bounds = WidgetBounds(child, Object()), view = ClipRect();
  const Vector2 edge{fade, fade};
  // The movements that bring the child's lower left and upper right edges to the view's, less the
  // fade. Any movement between them shows the whole child. With a fade of 32, a view from -400 to
  // 0 and a child from -450 to -400, y may go by 82 to 368, and 82 is taken.
  const Vector2 least = view.Min() + edge - bounds.Min(), most = view.Max() - edge - bounds.Max();
  const Vector2 way{std::max(std::min(0.0f, most.x), least.x),   // of a large one its left
                    std::min(std::max(0.0f, least.y), most.y)};  // and its top
  // At the ends of the content this takes back the room left for the fade, as there is nothing
  // further to show.
  const Vector2 target = Within(Offset() + Allowed(way));
  if (Distance(target, Offset()) <= kArrivalRange) return false;
  SpringTo(target);
  return true;
}

void ScrollView::OnAnimate() {
  const float seconds = TweenDeltaSeconds(true);
  if (seconds <= 0) return;
  if (dragging_) {
    // Mostly of the last frames, so that a finger that has stopped throws nothing.
    const float weight = 1 - std::exp(-20 * seconds);
    // Emptying the sum here counts each movement once. Frames without movement blend in a speed of
    // 0, which is how a resting finger loses its velocity.
    velocity_ = Lerp(velocity_, std::exchange(draggedThisFrame_, {}) / seconds, weight);
  } else if (spring_) {
    Pull(seconds);
  } else if (velocity_ != Vector2()) {
    Glide(seconds);
  }
}

// The frames of the first and the last row are whole once these have come into view.
void ScrollView::OnLateFrame() {
  if (clipping != Clipping::kSoft) return;
  const Rect content = ContentBounds(), view = ClipRect();
  // How far the content goes on beyond the lower left edges, and below beyond the upper right
  // ones. An edge softens by that much, up to `fade`, and is sharp where the content ends.
  const Vector2 before = Allowed(view.Min() - content.Min());
  const Vector2 after = Allowed(content.Max() - view.Max());
  const auto over = [this](float beyond) { return std::clamp(beyond, 0.0f, fade); };
  softness = {over(before.x), over(after.y), over(after.x), over(before.y)};
}

void ScrollView::Pull(float seconds) {
  // The exponential makes the speed independent of the frame rate: at strength 12, a frame of 1/60
  // s covers about 18 % of what is left.
  Move((spring_->target - Offset()) * (1 - std::exp(-spring_->strength * seconds)));
  if (Distance(spring_->target, Offset()) > kArrivalRange) return;
  // Taken out before SetOffset clears spring_, and because `arrived` may start a new spring, which
  // would otherwise replace the function while it runs.
  const Spring spring = std::move(*spring_);
  SetOffset(spring.target);
  if (spring.arrived) spring.arrived();
}

void ScrollView::Glide(float seconds) {
  const float kept = std::exp(-kGlideFriction * seconds);
  // The exact distance under exponential friction, whatever the length of the frame. Over
  // unlimited time it adds up to velocity / 4, so a glide given up at 20 units/s had 5 units left.
  Move(velocity_ * ((1 - kept) / kGlideFriction));
  velocity_ = velocity_ * kept;
  const Vector2 way = WayWithin(Offset());
  if (way == Vector2() && Magnitude(velocity_) > kStandingSpeed) return;
  if (!elastic) Move(way);
  velocity_ = {};
  ComeToRest();
}

void ScrollView::ComeToRest() {
  if (!centerOnChild) return keepWithin ? ReturnWithin(false) : void();
  // The children of the view, or of the one row or column that it holds.
  const SceneObject* holder = &Object();
  if (holder->Children().size() == 1) holder = holder->Children().front().get();
  // Where a glide would end, so that a fast throw passes over nearer children. After Glide the
  // velocity is 0 and this is the current offset.
  const Vector2 headedFor = Offset() + velocity_ / kGlideFriction;
  SceneObject* nearest = nullptr;
  const auto distance = [&](const SceneObject& child) {
    return Distance(OffsetCentering(child), headedFor);
  };
  for (const auto& child : holder->Children()) {
    if (child->IsActive() && (!nearest || distance(*child) < distance(*nearest)))
      nearest = child.get();
  }
  if (!nearest) return;
  CenterOn(*nearest);
  centered.Raise(*nearest);
}

// ---- Feeding it ----

void ScrollView::Press(bool down) {
  // Kept from going below 0, since OnDisabled may have cleared the count before a release arrives.
  presses_ = std::max(presses_ + (down ? 1 : -1), 0);
  if (down) return SetOffset(Offset());
  if (presses_ > 0) return;
  draggedThisFrame_ = {};
  if (!std::exchange(dragging_, false) || !momentum) velocity_ = {};
  if (spring_) return;  // whatever was tapped has sent it somewhere
  // Otherwise the velocity stays and OnAnimate lets it glide.
  if (centerOnChild || velocity_ == Vector2() || WayWithin(Offset()) != Vector2()) ComeToRest();
}

void ScrollView::Drag(Vector2 movement) {
  if (!dragging_) {
    if (presses_ == 0 || (!dragWhileItFits && Fits())) return;
    dragging_ = true;
    spring_.reset();
    dragStarted.Raise();
  }
  movement = Allowed(movement);
  // Counts the full movement, even where the content follows only half as far, so a throw has the
  // speed of the finger.
  draggedThisFrame_ = draggedThisFrame_ + movement;
  // Beyond its ends it follows half as far.
  const Vector2 furtherOut = WayWithin(Offset() + movement) - WayWithin(Offset());
  // `furtherOut` points back inwards. At 10 units beyond an end, a pull of 20 more makes it -20:
  // an elastic view moves by 10, any other by 0.
  Move(movement + furtherOut * (elastic ? 0.5f : 1));
}

void ScrollView::Scroll(float notches) {
  if (dragging_ || (!dragWhileItFits && Fits())) return;
  const float step = notches * wheelStep;
  // Starting from the target of a running spring adds quick notches up: three with a step of 64
  // lead 192 units away, however little has been covered yet.
  const Vector2 target =
      (spring_ ? spring_->target : Offset()) +
      (direction == Direction::kHorizontal ? Vector2{step, 0} : Vector2{0, -step});
  SpringTo(target + WayWithin(target), 2 * kStrength, [this] { ComeToRest(); });
}

REGISTER_ELEMENT(ScrollView, "scroll");

}  // namespace vorn

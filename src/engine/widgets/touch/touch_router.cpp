/*
 * Turns the input's touches into calls on the TouchListeners and DragCatchers of what they hit. In
 * each touches phase Route notes new areas, follows the mouse, moves or ends the touches under
 * way, begins new ones and passes keys to the selected object. Begin stores a Tracking for a
 * touch, Move may turn it into a drag, and End makes it a click or a drop. Objects are kept by
 * Handle from frame to frame, since they may be destroyed meanwhile.
 */
#include "engine/widgets/touch/touch_router.h"

#include <algorithm>
#include <utility>

#include "engine/scene/scene.h"
#include "engine/widgets/bounds.h"
#include "engine/widgets/layout/layout.h"
#include "engine/widgets/panels/draw_order.h"
#include "engine/widgets/touch/touch_area.h"
#include "engine/widgets/ui_root.h"
#include "engine/widgets/widget.h"
#include "foundation/collections/lists.h"
#include "foundation/logging/logger.h"

namespace vorn {
namespace {

constexpr double kDoubleClickSeconds = 0.35;
constexpr int64_t kDoubleClickFrames = 6;  // if they are slow, clicks come late

// [pixels] A finger is less steady than a mouse.
float DragThreshold(int32_t touch) {
  return touch == Touch::kMouse ? 8 : 20;
}

// Sorts out the areas that are elsewhere. It lays out each tree of the interface once, while an
// area that is asked itself lays out all above it.
class Sieve {
 public:
  explicit Sieve(Vector2 pixel) : pixel_(pixel) {}

  // A rough test that has to let through whatever IsHitAt could accept: a no is final, while a yes
  // is checked again there.
  bool MayBeHit(const TouchArea& area) {
    const SceneObject& object = area.Object();
    const Widget* widget = object.Get<Widget>();
    // What isShownAt accepts may lie outside the rectangle, so the rectangle cannot rule it out.
    if (area.isShownAt || !widget) return true;
    const Tree* tree = TreeOf(object);
    if (!tree) return false;
    const auto [left, top, right, bottom] = area.reach;  // and a unit more, for what is rounded
    const Rect rect =
        Inset(widget->RectAsLaidOut(), {-left - 1, -top - 1, -right - 1, -bottom - 1});
    return Transformed(rect, SpaceBetween(object, tree->top)).Contains(tree->point);
  }

 private:
  struct Tree {
    const SceneObject* top;
    Vector2 point;  // the pixel's, in the top's space
  };

  const Tree* TreeOf(const SceneObject& object) {
    const auto holds = [&](const Tree& tree) { return object.IsWithin(*tree.top); };
    if (const Tree* known = Find(trees_, holds)) return known;
    const UiRoot* root = UiRoot::Of(object);
    if (!root) return nullptr;
    Layout::SettleSubtree(root->Object());
    trees_.push_back({&root->Object(), root->FromScreen(pixel_, root->Object())});
    return &trees_.back();
  }

  Vector2 pixel_;
  std::vector<Tree> trees_;
};

template <class Interface>
std::vector<Interface*> RunningOn(const SceneObject* object) {
  if (!object) return {};
  std::vector<Interface*> found = object->GetAll<Interface>();
  // The cast goes across from the interface to Component, so whoever implements one must be a
  // Component too, or this throws.
  std::erase_if(
      found, [](Interface* one) { return !dynamic_cast<Component&>(*one).IsActiveAndEnabled(); });
  return found;
}

template <class... Parameters, class... Arguments>
void TellListeners(const SceneObject* object, void (TouchListener::*news)(Parameters...),
                   Arguments&&... arguments) {
  // The list is made before the first call: a listener that an earlier one disables is still told,
  // one that is destroyed is skipped. An exception is logged and the rest are told.
  for (TouchListener* listener : RunningOn<TouchListener>(object)) {
    try {
      if (!dynamic_cast<Component&>(*listener).IsDestroyed()) (listener->*news)(arguments...);
    } catch (const std::exception& exception) {
      Logger::ErrorCh(LogChannels::UI, 0, "A touch on", object->Path(),
                      "failed:", exception.what());
    }
  }
}

std::vector<Handle<DragCatcher>> CatchersAbove(const SceneObject* object) {
  std::vector<Handle<DragCatcher>> catchers;
  for (; object; object = object->Parent()) {
    for (DragCatcher* catcher : RunningOn<DragCatcher>(object)) catchers.emplace_back(catcher);
  }
  return catchers;
}

DragCatcher* ChooseCatcher(const std::vector<Handle<DragCatcher>>& catchers, Vector2 movement) {
  for (DragCatcher* catcher : catchers) {
    if (catcher && catcher->Wants(movement)) return catcher;
  }
  // If none wants the movement, the nearest gets it, or nobody if that one is gone.
  return catchers.empty() ? nullptr : catchers.front().Get();
}

}  // namespace

TouchRouter::TouchRouter()
    : input_(Service<Input>()),
      onFrame_(Scene::Current().phases.touches.Subscribe([this] { Route(); })) {}

bool TouchRouter::Hears(const SceneObject* object) const {
  return enabled || (object && neverDeaf && object->IsWithin(*neverDeaf));
}

void TouchRouter::CancelTouches() {
  for (Tracking& touch : std::exchange(touches_, {})) End(touch, /*counts=*/false);
}

SceneObject* TouchRouter::Raycast(Vector2 pixel) const {
  if (!enabled && !neverDeaf) return nullptr;
  SceneObject* topmost = nullptr;
  Sieve sieve(pixel);
  for (const TouchArea* area : areas_) {
    // The cheaper tests come first, since IsHitAt settles the layout above the area.
    if (!Hears(&area->Object()) || !sieve.MayBeHit(*area) || !area->IsHitAt(pixel)) continue;
    if (!topmost || IsDrawnOver(area->Object(), *topmost)) topmost = &area->Object();
  }
  return topmost;
}

bool TouchRouter::TakesPressAt(Vector2 pixel, int32_t touch) const {
  return IsMeant(Raycast(pixel), pixel, touch);
}

// A press close to the last one, within 16 pixels for the mouse, but on another object counts only
// if the last press and the object's appearance both lie at least 0.35 s and 6 frames back. At 10
// frames a second, a press 0.4 s later is only 4 frames later and is still refused.
bool TouchRouter::IsMeant(const SceneObject* hit, Vector2 pixel, int32_t touch) const {
  if (!hit || !lastPress_ || lastPress_->hit == hit) return true;
  if (Distance(pixel, lastPress_->place) > 2 * DragThreshold(touch)) return true;
  const auto isLongAgo = [now = Now()](const TouchArea::Moment& moment) {
    return now.time - moment.time >= kDoubleClickSeconds &&
           now.frame - moment.frame >= kDoubleClickFrames;
  };
  const std::optional<TouchArea::Moment>& seenSince = hit->Get<TouchArea>()->seenSince_;
  return isLongAgo(lastPress_->at) && seenSince && isLongAgo(*seenSince);
}

TouchArea::Moment TouchRouter::Now() const {
  return {SceneClock().UnscaledTime(), frame_};
}

void TouchRouter::EndClicksOn(const SceneObject& changed) {
  if (lastPress_ && lastPress_->hit && lastPress_->hit->IsWithin(changed)) {
    // Only the object is forgotten. Place and time stay, so a quick press here matches no object
    // and has to wait like one on something new.
    lastPress_->hit = nullptr;
  }
}

void TouchRouter::Select(SceneObject* object) {
  if (selected_ == object) return;
  TellListeners(std::exchange(selected_, object), &TouchListener::OnSelect, false);
  // The listeners just told may have selected something else, which then stands.
  if (selected_ == object) TellListeners(object, &TouchListener::OnSelect, true);
}

void TouchRouter::Route() {
  ++frame_;
  for (TouchArea* area : areas_) {
    // Done before the presses, so that for a press in this same frame a new area is 0 frames old.
    if (!area->seenSince_) area->seenSince_ = Now();
  }
  // OnSelect(false) is left out: listeners on an inactive object would not be told anyway.
  if (selected_ && !selected_->IsActiveInHierarchy()) selected_ = nullptr;
  FollowMouse();

  for (size_t i = 0; i < touches_.size();) {
    Tracking& tracking = touches_[i];
    current_ = &tracking;
    const Touch* touch =
        Find(input_.Touches(), [&](const Touch& other) { return other.id == tracking.id; });
    const bool goesOn = touch && Hears(tracking.pressed);
    // Moved before it ends, so that a drop is judged by the last position.
    if (goesOn) Move(tracking, touch->position);
    if (goesOn && touch->phase != Touch::Phase::kEnded) {
      ++i;
    } else {
      End(tracking, goesOn);
      touches_.erase(touches_.begin() + i);
    }
  }
  for (const Touch& touch : input_.Touches()) {
    if (touch.phase != Touch::Phase::kBegan) continue;
    if (enabled || Raycast(touch.position)) {
      Begin(touch);
    } else if (lastPress_) {
      // A press that nobody hears still prolongs a run of quick presses.
      lastPress_->at = Now();
    }
  }
  current_ = nullptr;

  for (const KeyStroke& stroke : input_.KeyStrokes()) {
    if (Hears(selected_)) TellListeners(selected_, &TouchListener::OnKey, stroke);
  }
}

void TouchRouter::FollowMouse() {
  if (!input_.PointerIsMouse()) return;
  // While a touch is under way Move sets hovered_, and OnHover is not told of what it passes over.
  if (touches_.empty()) SetHovered(Raycast(input_.PointerPosition()), true);
  const float notches = input_.Wheel();
  if (notches == 0) return;
  TellListeners(hovered_, &TouchListener::OnWheel, notches);
  if (DragCatcher* catcher = ChooseCatcher(CatchersAbove(hovered_), {0, notches})) {
    catcher->Scroll(notches);
  }
}

void TouchRouter::SetHovered(SceneObject* object, bool byMouse) {
  hovered_ = object;
  // A finger sets hovered_ but is not told as hovering; it only ends the hover of the mouse.
  SceneObject* toTell = byMouse ? object : nullptr;
  if (toldOfHover_ == toTell) return;
  TellListeners(std::exchange(toldOfHover_, toTell), &TouchListener::OnHover, false);
  TellListeners(toTell, &TouchListener::OnHover, true);
}

void TouchRouter::Begin(const Touch& touch) {
  SceneObject* hit = Raycast(touch.position);
  // One object hears one touch at a time.
  if (hit && Find(touches_, [&](const Tracking& other) { return other.pressed == hit; })) return;
  if (!IsMeant(hit, touch.position, touch.id)) {
    // A refused press renews the time: of presses at 0, 0.3 and 0.6 s, the third is again only 0.3
    // s after the last.
    lastPress_->at = Now();
    return;
  }
  // A press on nothing is tracked as well: it takes part in the rule for quick presses, and clears
  // the selection below.
  lastPress_ = {touch.position, Now(), hit};
  Tracking& tracking = touches_.emplace_back();
  tracking.id = touch.id;
  tracking.start = tracking.position = touch.position;
  tracking.pressed = tracking.over = hit;
  tracking.catchers = CatchersAbove(hit);
  current_ = &tracking;
  SetHovered(hit, touch.id == Touch::kMouse);
  Select(hit);
  for (DragCatcher* catcher : tracking.catchers) {
    if (catcher) catcher->Press(true);
  }
  TellListeners(tracking.pressed, &TouchListener::OnPress, true);
}

void TouchRouter::Move(Tracking& touch, Vector2 position) {
  Vector2 before = std::exchange(touch.position, position);
  if (!touch.isDragging && Distance(touch.start, position) > DragThreshold(touch.id)) {
    StartDrag(touch);
    // The first movement counts from the start: a mouse pressed at x 100 and now at 109 reports 9,
    // so the way to the threshold is not lost.
    before = touch.start;
  }
  if (touch.isDragging && before != position) {
    TellListeners(touch.pressed, &TouchListener::OnDrag, position - before);
    if (touch.dragged) touch.dragged->Drag(before, position);
  }

  const Handle<SceneObject> left = std::exchange(touch.over, Raycast(position));
  hovered_ = touch.over;
  if (!touch.isDragging || !touch.pressed || left == touch.over) return;
  SceneObject& dragged = *touch.pressed;
  TellListeners(left, &TouchListener::OnDragOut, dragged);
  TellListeners(touch.over, &TouchListener::OnDragOver, dragged);
}

void TouchRouter::StartDrag(Tracking& touch) {
  const Vector2 movement = touch.position - touch.start;
  touch.isDragging = true;
  lastPress_.reset();  // a list is flung again and again from one place
  const auto keepsIt = [&](const TouchListener* listener) { return listener->KeepsDrag(movement); };
  // If a listener keeps the drag, dragged stays null and Move feeds no catcher.
  if (std::ranges::none_of(RunningOn<TouchListener>(touch.pressed), keepsIt)) {
    touch.dragged = ChooseCatcher(touch.catchers, movement);
  }
  TellListeners(touch.pressed, &TouchListener::OnDragStart);
}

void TouchRouter::End(Tracking& touch, bool counts) {
  SceneObject* pressed = touch.pressed;
  // Cleared before anyone is told, so that the touch has nothing under it while its release is
  // heard.
  if (!counts) touch.over = nullptr;
  if (touch.isDragging) TellListeners(pressed, &TouchListener::OnDragEnd);
  for (DragCatcher* catcher : touch.catchers) {
    if (catcher) catcher->Press(false);
  }
  TellListeners(touch.pressed, &TouchListener::OnPress, false);
  if (!pressed || !counts) return;
  // A click goes to what was pressed, whatever lies under the touch now, since no Move found it
  // beyond the threshold.
  if (!touch.isDragging) return Click(touch);
  if (touch.over != pressed) TellListeners(touch.over, &TouchListener::OnDrop, *pressed);
}

void TouchRouter::Click(const Tracking& touch) {
  const double now = SceneClock().UnscaledTime();
  const bool isSecond = lastClicked_ == touch.pressed && now - lastClickTime_ < kDoubleClickSeconds;
  // Forgotten after a double click, so that four quick clicks make two doubles, at the second and
  // the fourth.
  lastClicked_ = isSecond ? nullptr : touch.pressed;
  lastClickTime_ = now;
  TellListeners(touch.pressed, &TouchListener::OnClick);
  if (isSecond) TellListeners(touch.pressed, &TouchListener::OnDoubleClick);
}

}  // namespace vorn

// The scene's service that finds what each touch hits and tells that object's TouchListeners,
// before the frame callbacks.
#pragma once

#include <optional>
#include <vector>

#include "engine/input/input.h"
#include "engine/scene/scene_object.h"
#include "engine/widgets/touch/touch_area.h"
#include "engine/widgets/touch/touch_listener.h"

namespace vorn {

struct RoutedTouch {
  int32_t id = Touch::kMouse;
  Vector2 start, position;  // [pixels]
  Handle<SceneObject> pressed;
  Handle<SceneObject> over;  // what is under it now
  bool isDragging = false;
};

class TouchRouter {
 public:
  TouchRouter();

  // Off, nothing is hit but what is below `neverDeaf`. Other touches under way are released without
  // a click.
  bool enabled = true;
  Handle<SceneObject> neverDeaf;
  bool Hears(const SceneObject* object) const;
  void CancelTouches();  // those under way: they are released without a click

  SceneObject* Raycast(Vector2 pixel) const;  // the topmost with a TouchArea there, at any time

  // Quick clicks in one place all belong to what the first of them hit: nobody has read what comes
  // up under the second half of a double click.
  bool TakesPressAt(Vector2 pixel, int32_t touch = Touch::kMouse) const;
  // Nor does that half reach what stands for something else since the first.
  void EndClicksOn(const SceneObject& changed);

  const RoutedTouch* Current() const { return current_; }  // null outside a listener's callback
  SceneObject* Hovered() const { return hovered_; }        // under the mouse or the last touch
  SceneObject* Selected() const { return selected_; }      // it gets the keys
  void Select(SceneObject* object);

 private:
  friend TouchArea;

  struct Tracking : RoutedTouch {
    std::vector<Handle<DragCatcher>> catchers;  // above what was pressed, the nearest first
    Handle<DragCatcher> dragged;
  };

  struct Press {
    Vector2 place;  // [pixels]
    TouchArea::Moment at;
    Handle<SceneObject> hit;  // it may have been hidden meanwhile, and come back
  };

  void Route();
  TouchArea::Moment Now() const;
  bool IsMeant(const SceneObject* hit, Vector2 pixel, int32_t touch) const;
  void Begin(const Touch& touch);
  void Move(Tracking& touch, Vector2 position);
  void StartDrag(Tracking& touch);
  void End(Tracking& touch, bool counts);
  void Click(const Tracking& touch);
  void FollowMouse();
  void SetHovered(SceneObject* object, bool byMouse);

  Input& input_;
  std::vector<TouchArea*> areas_;
  std::vector<Tracking> touches_;
  const RoutedTouch* current_ = nullptr;
  Handle<SceneObject> hovered_, toldOfHover_, selected_;
  std::optional<Press> lastPress_;
  int64_t frame_ = 0;
  Handle<SceneObject> lastClicked_;
  double lastClickTime_ = 0;  // [s]
  Subscription onFrame_;
};

}  // namespace vorn

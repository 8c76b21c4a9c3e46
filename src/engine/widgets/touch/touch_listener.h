// What a component hears when its object has a TouchArea. Service<TouchRouter>().Current() tells
// more about the touch.
#pragma once

#include "engine/input/input.h"
#include "foundation/math/vector2.h"

namespace vorn {

class SceneObject;

// Only active and enabled components are told. A tap is press, release, click; a drag has no click.
class TouchListener {
 public:
  virtual void OnHover(bool /*over*/) {}
  virtual void OnPress(bool /*down*/) {}
  virtual void OnClick() {}
  virtual void OnDoubleClick() {}  // after the second click
  virtual void OnWheel(float /*notches*/) {}

  // ---- Of the object on which the touch began. Movements are in screen pixels ----
  virtual void OnDragStart() {}
  virtual void OnDrag(Vector2 /*movement*/) {}
  virtual void OnDragEnd() {}
  // Whether a drag that begins so is this one's alone, and scrolls nothing.
  virtual bool KeepsDrag(Vector2 /*movement*/) const { return false; }

  // ---- Of an object that another is dragged across ----
  virtual void OnDragOver(SceneObject& /*dragged*/) {}
  virtual void OnDragOut(SceneObject& /*dragged*/) {}
  virtual void OnDrop(SceneObject& /*dragged*/) {}

  // ---- Of the object that was pressed last ----
  virtual void OnSelect(bool /*selected*/) {}
  virtual void OnKey(const KeyStroke& /*stroke*/) {}

  virtual ~TouchListener() = default;
};

// Is fed by the touches on its object and on all below it, so that a drag that begins on a button
// moves the list. It goes on when what was touched is gone.
class DragCatcher {
 public:
  virtual void Press(bool down) = 0;
  // Of several above a touch, the nearest that wants the first movement gets the drag or the wheel.
  virtual bool Wants(Vector2 movement) const = 0;
  virtual void Drag(Vector2 fromPixel, Vector2 toPixel) = 0;
  virtual void Scroll(float notches) = 0;

  virtual ~DragCatcher() = default;
};

}  // namespace vorn

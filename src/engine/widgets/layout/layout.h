// Gives widgets their sizes and places, from the top of the tree down. It runs before each frame is
// drawn, and for what a question touches; so call it only to read a position that it gives.
#pragma once

#include "engine/scene/scene_object.h"
#include "engine/widgets/layout/layout_wishes.h"

namespace vorn {

class Widget;

// A component that moves or sizes something whenever its object is laid out.
class LayoutRule : public Component {
 protected:
  virtual void Follow() = 0;

 private:
  friend class Layout;
  void FollowOnce();

  bool following_ = false;  // rules may refer to one another in a circle
};

class Layout {
 public:
  // The object and those above it. Gives the room for its children: its widget's rectangle, or
  // without a widget the room that it has itself.
  static Rect Settle(const SceneObject& object);
  static void SettleSubtree(const SceneObject& object, Inactive inactive = Inactive::kSkip);

 private:
  friend class Box;
  friend class Widget;

  // While a widget works out its measures, or arranges its children, nothing changes, and each
  // widget below is measured once. What is inactive forgets its measures after the outermost of
  // these: it may have children that tell nobody of a change.
  class Measuring {
   public:
    explicit Measuring(const Widget& widget);
    ~Measuring();
  };

  static Rect SettleAlone(const SceneObject& object, Widget* widget, const Rect& room, bool inBox);
  static void SettleChildren(const SceneObject& object, Widget* widget, const Rect& room,
                             Inactive inactive);
  static void PutAt(Widget& widget, Place place, const Rect& room);

  // Gives it its size and its slot in `room`, less its margin. A set size holds against a stretch.
  static void Put(Widget& widget, const Rect& room, Align across, Align down);
  static float WidthIn(const Widget& widget, float room, Align align);
};

}  // namespace vorn

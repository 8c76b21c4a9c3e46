// A component that listens to the touches on its own widget, and brings its TouchArea with it.
#pragma once

#include <optional>

#include "engine/scene/component.h"
#include "engine/widgets/touch/touch_listener.h"
#include "foundation/math/rect.h"

namespace vorn {

class Widget;

class Control : public Component, public TouchListener {
 public:
  void OnRead(Reading& reading) override;

 protected:
  Widget& OwnWidget() const;
  // Where the touch that is being told is, in that object's space.
  static std::optional<Vector2> TouchIn(const SceneObject& object);

  // Sizes and moves a widget to a rectangle of its parent's space.
  static void PlaceOver(Widget& widget, const Rect& rect);

  void OnCreated() override;  // who overrides it calls it too
};

}  // namespace vorn

// Lets the rectangle of its object's widget catch touches, while it is enabled.
#pragma once

#include <cstdint>
#include <functional>
#include <optional>

#include "engine/scene/component.h"
#include "engine/widgets/pivot.h"
#include "foundation/math/rect.h"

namespace vorn {

class TouchArea : public Component {
 public:
  struct Moment {
    double time = 0;  // [s] of real time
    int64_t frame = 0;
  };

  Insets reach;  // [units] beyond the widget, for a small control
  // Where else it is hit: on what points at it, and leaves the touch to it.
  std::function<bool(Vector2 pixel)> isShownAt;

  Rect Area() const;  // in its object's space; empty without a widget
  bool IsHitAt(Vector2 pixel) const;

  void Declare(Settings& settings) override;
  void OnRead(Reading& reading) override;

 private:
  friend class TouchRouter;

  void OnEnabled() override;
  void OnDisabled() override;

  std::optional<Moment> seenSince_;  // none before its first frame
};

// Where a pixel of the screen lies on the plane of an object of the interface, in that object's
// space. Nothing for one that no root shows, or that is scaled to nothing.
std::optional<Vector2> PointAtPixel(const SceneObject& object, Vector2 pixel);

}  // namespace vorn

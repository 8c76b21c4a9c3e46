// Keeps its object, widget or not, at one of the nine points of the screen or of another object.
#pragma once

#include "engine/widgets/layout/layout.h"

namespace vorn {

class ScreenAnchor : public LayoutRule {
 public:
  Pivot side = Pivot::kCenter;
  Vector2 offset;                 // [units]
  Vector2 relativeOffset;         // in widths and heights of the container
  Handle<SceneObject> container;  // instead of the root; see AnchorRectOf

  void Declare(Settings& settings) override;

 protected:
  // What a notch or a round corner takes of each edge [units]. The middle stays where it is.
  virtual Insets SafeArea() const { return {}; }

 private:
  void Follow() override;
};

}  // namespace vorn

// Ties the edges of its object's widget, or else of its panel's clip rectangle, to other objects:
//
//   <EdgeAnchors target="title" margin="-8"/>                       all four, 8 outside its edges
//   <EdgeAnchors><left target="icon" fraction="1" offset="4"/></EdgeAnchors>
//
// Within its parent a widget needs none: see `place`.
#pragma once

#include "engine/widgets/layout/layout.h"

namespace vorn {

class EdgeAnchors : public LayoutRule {
 public:
  struct Edge {
    void Declare(Settings& settings);

    Handle<SceneObject> target;  // a widget, a panel that clips, or else a point. None: it is free
    float fraction = 0;          // of the target, from its left or its bottom
    float offset = 0;            // [units] to the right or up
  };
  Edge left, bottom, right, top;
  bool eachFrame = true;  // else when it is first laid out, and at Update

  void AnchorAll(SceneObject* target, const Insets& margin = {});
  void Update();

  void Declare(Settings& settings) override;
  void OnRead(Reading& reading) override;

 private:
  void Follow() override;
  Rect Anchored(Rect rect, const SceneObject* space) const;

  Handle<SceneObject> all_;
  Insets margin_;
  bool due_ = true;
};

// What an anchor sees of an object, in that object's space. Of a label it is the text.
Rect AnchorRectOf(const SceneObject& target);

}  // namespace vorn

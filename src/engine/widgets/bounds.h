// The rectangle round the widgets of a subtree. It is right at once after any change, also before
// the first frame and while the subtree is inactive.
#pragma once

#include "engine/scene/scene_object.h"
#include "foundation/math/rect.h"

namespace vorn {

// In the space of `relativeTo`. The top of the subtree counts even if it is inactive, and what a
// panel below it clips away doesn't. Without a widget: no size, at the subtree's origin.
Rect WidgetBounds(const SceneObject& subtree, const SceneObject& relativeTo,
                  Inactive inactive = Inactive::kSkip);
inline Rect WidgetBounds(const SceneObject& subtree, Inactive inactive = Inactive::kSkip) {
  return WidgetBounds(subtree, subtree, inactive);
}

// From the space of one object into that of another, or of the world for null. Between objects of
// one tree it is exact, and holds while something above both is scaled to nothing.
Matrix4 SpaceBetween(const SceneObject& from, const SceneObject* to);
Matrix4 LocalPose(const SceneObject& object);  // into its parent's space

Rect Transformed(const Rect& rect, const Matrix4& pose);  // round its four corners

}  // namespace vorn

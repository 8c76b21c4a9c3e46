// Shortcuts that screens use on widgets.
#pragma once

#include "engine/scene/scene_object.h"
#include "foundation/math/vector2.h"

namespace vorn {

class Atlas;
class Material;
class ObjectTemplate;
class Texture;

namespace UIUtils {

// An instance at the parent's origin and on its layer, which is how its camera comes to see it.
SceneObject& AddChild(SceneObject& parent, const ObjectTemplate& child);

// From now on the object's widget, if it has one, is as wide as its parent. Nobody needs it yet.
void StretchWidgetWidth(SceneObject& object);

// Moves it so that its widgets keep `padding` from the screen's edges; of what is too large, the
// left and the bottom do. Gives by how much.
Vector2 ClampWithinScreen(SceneObject& target, float padding, Inactive inactive = Inactive::kSkip);

void UpdateAllAnchors(const SceneObject& subtree);  // also those that don't follow each frame

// Of the screen's width to its height. Nobody needs them yet: templates adapt by themselves.
bool IsRatioLowerThanOneFive();
bool IsRatioHigherThanTwo();

}  // namespace UIUtils
}  // namespace vorn

// Shortcuts for objects that a template may have left out, and for looking at a tree.
#pragma once

#include <iosfwd>
#include <ranges>
#include <string>

#include "engine/scene/scene_object.h"

namespace vorn {
class Clip;
}

namespace vorn::SceneObjectUtils {

void SetActiveIfExists(SceneObject* object, bool active);
void SetActiveIfExists(const Component* component, bool active);  // its object

// Of pointers or handles, to objects or components.
void SetAllActive(bool active, const std::ranges::range auto& list) {
  for (const auto& entry : list) SetActiveIfExists(entry, active);
}

// The first of that name on or below it, depth first; hidden ones too. Null if there is none.
SceneObject* FindByName(SceneObject& root, std::string_view name);

// At the frame's end. With `removeFromParent` they stop being its children at once.
void DestroyChildren(SceneObject* parent, bool removeFromParent = false);
void DestroyChildrenImmediately(SceneObject* parent);

// A line for each object, with what isn't as usual about it, and one for each of its components.
void PrintObjectTree(std::ostream& out, const SceneObject& object, const std::string& indent = {});

}  // namespace vorn::SceneObjectUtils

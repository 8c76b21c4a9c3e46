/*
 * Helpers over the scene tree that switch, search, destroy and print objects. Children to be
 * destroyed are listed beforehand and taken from the last to the first, either at once or through
 * the scene's deferred destruction. A null parent counts as having none.
 */
#include "engine/scene/scene_object_utils.h"

#include <fmt/format.h>

#include <ostream>
#include <vector>

#include "engine/motion/clip_player.h"

namespace vorn::SceneObjectUtils {
namespace {

// Taken beforehand, since each one's end may change the list.
std::vector<SceneObject*> ChildrenFromTheLast(const SceneObject* parent) {
  std::vector<SceneObject*> children;
  // i stays one above the index, since an unsigned index couldn't drop below 0 to end the loop.
  for (size_t i = parent ? parent->Children().size() : 0; i > 0; --i) {
    children.push_back(parent->Children()[i - 1].get());
  }
  return children;
}

std::string UnlessUsual(char letter, Vector3 value, Vector3 usual) {
  // A position of (1, 0, 2) prints as " p=(1, 0, 2)", the usual value as nothing.
  return value == usual ? ""
                        : fmt::format(" {}=({:g}, {:g}, {:g})", letter, value.x, value.y, value.z);
}

}  // namespace

void SetActiveIfExists(SceneObject* object, bool active) {
  if (object && !object->IsDestroyed()) object->SetActive(active);
}

void SetActiveIfExists(const Component* component, bool active) {
  if (component && !component->IsDestroyed()) component->Object().SetActive(active);
}

SceneObject* FindByName(SceneObject& root, std::string_view name) {
  // The root itself counts, and a whole branch is searched before the next sibling.
  if (root.name == name) return &root;
  for (const auto& child : root.Children()) {
    if (SceneObject* found = FindByName(*child, name)) return found;
  }
  return nullptr;
}

void DestroyChildren(SceneObject* parent, bool removeFromParent) {
  for (SceneObject* child : ChildrenFromTheLast(parent)) {
    // Destroy acts only at the frame's end. Made a root, the child leaves the parent's list at
    // once and keeps its world pose until then.
    if (removeFromParent) child->SetParent(nullptr);
    child->Destroy();
  }
}

void DestroyChildrenImmediately(SceneObject* parent) {
  for (SceneObject* child : ChildrenFromTheLast(parent)) child->DestroyNow();
}

void PrintObjectTree(std::ostream& out, const SceneObject& object, const std::string& indent) {
  out << indent << object.name << (object.IsActive() ? "" : " DISABLED")
      << UnlessUsual('p', object.LocalPosition(), {})
      << UnlessUsual('r', EulerAngles(object.LocalRotation()), {})
      << UnlessUsual('s', object.LocalScale(), {1, 1, 1}) << '\n';
  for (const auto& component : object.Components()) {
    out << indent << "  " << component->ClassName()
        << (component->IsEnabled() ? " enabled\n" : " disabled\n");
  }
  for (const auto& child : object.Children()) PrintObjectTree(out, *child, indent + "    ");
}

}  // namespace vorn::SceneObjectUtils

/*
 * Copies a tree of objects in two passes: CopyObject makes all objects and components and records
 * each original with its twin, and only then does CopyTree copy the settings, as a reference may
 * lead to any part of the tree.
 */
#include "engine/templates/twins.h"

#include "engine/templates/settings.h"

namespace vorn {

std::unique_ptr<SceneObject> Twins::CopyTree(const SceneObject& original) {
  Twins twins;
  auto copy = twins.CopyObject(original);
  for (const auto& [from, to] : twins.components_) {
    Settings::Copy(Settings::Of(*from), Settings::Of(*to), twins);
  }
  return copy;
}

SceneObject& Twins::CopyInto(const SceneObject& original, SceneObject* parent,
                             const std::function<void(SceneObject&)>& setUp) {
  auto copy = CopyTree(original);
  if (setUp) setUp(*copy);
  return SceneObject::Adopt(std::move(copy), parent);
}

std::unique_ptr<SceneObject> Twins::CopyObject(const SceneObject& original) {
  auto copy = SceneObject::MakeDetached();
  twins_.emplace(&original, copy.get());
  copy->name = original.name;
  copy->tag = original.tag;
  copy->layer = original.layer;
  copy->active_ = original.active_;
  copy->position_ = original.position_;
  copy->rotation_ = original.rotation_;
  copy->scale_ = original.scale_;
  for (const auto& component : original.components_) {
    // Makes a fresh component with the original's maker; its settings still have their initial
    // values until CopyTree's second pass.
    Component& twin = copy->Attach(component->maker_);
    twins_.emplace(component.get(), &twin);
    components_.emplace_back(component.get(), &twin);
  }
  // Children are linked in their original order, which keeps it in the copy.
  for (const auto& child : original.children_) copy->Link(CopyObject(*child));
  return copy;
}

}  // namespace vorn

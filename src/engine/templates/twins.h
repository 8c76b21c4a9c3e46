// Copies a subtree with the declared settings of its components. A reference into the subtree
// becomes one into the copy; any other stays as it is.
#pragma once

#include <functional>
#include <memory>
#include <unordered_map>
#include <utility>
#include <vector>

#include "engine/scene/scene_object.h"

namespace vorn {

class Twins {
 public:
  // The copy is in no scene, and has had no callback.
  static std::unique_ptr<SceneObject> CopyTree(const SceneObject& original);
  // The copy becomes the last child of `parent`, or a root. `setUp` gets it before any callback.
  static SceneObject& CopyInto(const SceneObject& original, SceneObject* parent,
                               const std::function<void(SceneObject&)>& setUp);

  template <class T>
  T* Of(T* original) const {
    const auto found = twins_.find(dynamic_cast<const Tracked*>(original));
    return found == twins_.end() ? original : dynamic_cast<T*>(found->second);
  }

 private:
  std::unique_ptr<SceneObject> CopyObject(const SceneObject& original);

  std::unordered_map<const Tracked*, Tracked*> twins_;
  std::vector<std::pair<Component*, Component*>> components_;
};

}  // namespace vorn

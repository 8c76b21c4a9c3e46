// A tree of objects as a file describes it: a dialog, a cell, a model, an effect, a scene. It is
// built once, outside the scene, and each instance is a copy of that.
#pragma once

#include <functional>
#include <memory>

#include "engine/assets/asset.h"
#include "engine/scene/scene_object.h"

namespace vorn {

// Gets a new copy before its first callback: to place it, deactivate it or change its settings.
using SetUpCopy = std::function<void(SceneObject&)>;

// A copy of any subtree, live or of a template, as the last child of `parent` or as a root. It
// keeps the local pose. If it is active, its components are created and enabled inside this call.
SceneObject& Instantiate(const SceneObject& original, SceneObject* parent = nullptr,
                         const SetUpCopy& setUp = {});

class ObjectTemplate : public Asset {
 public:
  // For reading its settings. Nothing in it ever gets a callback.
  const SceneObject& Root() const;

  SceneObject& Instantiate(SceneObject* parent = nullptr, const SetUpCopy& setUp = {}) const {
    return vorn::Instantiate(Root(), parent, setUp);
  }

  void ReadXml(const Element& root) override;

 private:
  std::unique_ptr<SceneObject> root_;
};

}  // namespace vorn

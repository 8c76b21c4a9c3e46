// The 3D scenes behind the dialogs that are open. Only the latest is active; when it goes, the one
// below it comes back without being loaded again.
#pragma once

#include <vector>

#include "engine/scene/scene_object.h"

namespace vorn {

class SceneCache {
 public:
  // Does nothing without the client feature SceneTransitionedManagedLightmaps.
  void AddScene(SceneObject& newScene);
  void RemoveScene(SceneObject& oldScene);
  bool IsOverAnother(const SceneObject& scene) const;

 private:
  std::vector<Handle<SceneObject>> sceneViews_;  // the oldest first
};

}  // namespace vorn

#include "view/travel/scene_cache.h"

#include "config/access/config.h"
#include "foundation/collections/lists.h"

namespace vorn {

void SceneCache::AddScene(SceneObject& newScene) {
  if (!Config::IsFeatureEnabled(ClientFeatureType::SceneTransitionedManagedLightmaps) ||
      Contains(sceneViews_, Handle<SceneObject>(&newScene))) {
    return;
  }
  for (SceneObject* scene : sceneViews_) {
    if (scene) scene->SetActive(false);
  }
  sceneViews_.push_back(&newScene);
}

void SceneCache::RemoveScene(SceneObject& oldScene) {
  if (std::erase(sceneViews_, Handle<SceneObject>(&oldScene)) == 0) return;
  std::erase_if(sceneViews_, [](const Handle<SceneObject>& scene) { return !scene; });
  if (!sceneViews_.empty()) sceneViews_.back()->SetActive(true);
}

}  // namespace vorn

/*
 * Keeps a stack of scenes in which adding one hides those below, and removing one shows the new
 * top. Handles to destroyed scenes may stay in the list until the next removal.
 */
#include "view/travel/scene_cache.h"

#include "config/access/config.h"
#include "foundation/collections/lists.h"
#include "view/surroundings/lightmap_canister.h"

namespace vorn {
namespace {

// A scene that is only out of sight keeps the lighting that it will give back when it ends.
void Show(SceneObject& scene, bool shown) {
  // The search includes inactive children, for the scene may be hidden already. The flag is up
  // during the switch in both directions, and stays up for as long as the scene is hidden.
  auto* saver = scene.GetInChildren<LightmapSaver>(Inactive::kInclude);
  if (saver) saver->haltCaptureDeploy = true;
  scene.SetActive(shown);
  if (saver) saver->haltCaptureDeploy = !shown;
}

}  // namespace

void SceneCache::AddScene(SceneObject& newScene) {
  if (!Config::IsFeatureEnabled(ClientFeatureType::SceneTransitionedManagedLightmaps) ||
      Contains(sceneViews_, Handle<SceneObject>(&newScene))) {
    return;
  }
  for (SceneObject* scene : sceneViews_) {
    if (scene) Show(*scene, false);
  }
  sceneViews_.push_back(&newScene);
}

void SceneCache::RemoveScene(SceneObject& oldScene) {
  // A scene that was never added, as when the feature is off, changes nothing.
  if (std::erase(sceneViews_, Handle<SceneObject>(&oldScene)) == 0) return;
  // Destroyed scenes are dropped first, so that the last entry is one that can be shown.
  std::erase_if(sceneViews_, [](const Handle<SceneObject>& scene) { return !scene; });
  if (!sceneViews_.empty()) Show(*sceneViews_.back(), true);
}

// False for a lone scene, and for one that lies below the top.
bool SceneCache::IsOverAnother(const SceneObject& scene) const {
  return sceneViews_.size() > 1 && sceneViews_.back() == &scene;
}

}  // namespace vorn

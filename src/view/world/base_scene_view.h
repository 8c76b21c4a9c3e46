// A scene that is shown: its camera, its HUD, and a panel for the widgets that follow things in it.
// The last two come and go with its object.
#pragma once

#include "engine/scene/scene_object.h"
#include "engine/templates/object_template.h"

namespace vorn {

class IsoCamera;

// What a scene asks of its HUD.
class SceneHud : public Component {
 public:
  virtual bool OkToEnable() const { return true; }  // when its scene comes back into sight
  virtual void Close() { Object().Destroy(); }
};

class BaseSceneView : public Component {
 public:
  Handle<IsoCamera> camera;
  Handle<SceneHud> hud;

  bool Visible() const { return Object().IsActiveInHierarchy(); }
  Event<bool> visibilityChanged;

  // ---- Overlays: below every dialog, and hidden while one is open ----
  SceneObject& OverlayUi();  // their panel, made at the first call
  SceneObject& AddOverlayUiPrefab(const ObjectTemplate& overlay);
  template <class T>
  T* AddOverlayUiPrefab(const ObjectTemplate* overlay) {  // null without one, or without a T on it
    return overlay ? AddOverlayUiPrefab(*overlay).Get<T>() : nullptr;
  }
  template <class T>
  void SetVisibility(bool visible) {
    if (!overlayUi_) return;
    for (T* overlay : overlayUi_->GetAllInChildren<T>(Inactive::kInclude)) {
      overlay->SetActive(visible);
    }
  }

  // For whoever travels to it and from it to run.
  virtual FrameRoutine OnViewArrival() { co_return; }
  virtual FrameRoutine OnViewDeparture() { co_return; }

  void Declare(Settings& settings) override;

 protected:
  void OnEnabled() override;
  void OnDisabled() override;
  void OnDestroyed() override;

  void DestroyOverlayUi();

 private:
  Handle<const ObjectTemplate> overlayPanel_;
  Handle<SceneObject> overlayUi_;
};

}  // namespace vorn

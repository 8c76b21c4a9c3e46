/*
 * Ties the HUD and the overlay panel to the life of the scene's object. The panel hangs under the
 * root interface instead of under the scene, so it doesn't inherit the scene's active state, and
 * the callbacks for enabling, disabling and destruction have to pass that on by hand.
 */
#include "view/world/base_scene_view.h"

#include "engine/scene/scene.h"
#include "engine/scene/scene_object_utils.h"
#include "engine/templates/settings.h"
#include "engine/widgets/ui_utils.h"
#include "session/session.h"
#include "ui/dialogs/root_ui.h"
#include "view/cameras/iso_camera.h"

namespace vorn {
namespace {

bool IsOverlayKeptBehindDialog() {
  return RootUI::Find() && RootUI::Find()->HasDialog() && Session::Find() &&
         Online().Context().IsFeatureEnabled(ClientFeatureType::DontShowOverlayIfDialog);
}

}  // namespace

void BaseSceneView::Declare(Settings& settings) {
  Component::Declare(settings);
  settings.Require("camera", camera);
  settings.Add("hud", hud);
  settings.Require("overlayPanel", overlayPanel_);
}

SceneObject& BaseSceneView::OverlayUi() {
  if (!overlayUi_) {
    overlayUi_ = &UIUtils::AddChild(RootUI::Instance().Object(), *overlayPanel_);
    overlayUi_->name = ClassName() + "Overlay";
    // A panel made while the scene is out of sight has missed OnDisabled, so it is hidden here;
    // the next OnEnabled decides whether to show it.
    if (!Visible()) overlayUi_->SetActive(false);
  }
  return *overlayUi_;
}

SceneObject& BaseSceneView::AddOverlayUiPrefab(const ObjectTemplate& overlay) {
  return UIUtils::AddChild(OverlayUi(), overlay);
}

void BaseSceneView::DestroyOverlayUi() {
  // The handle is emptied first, so a second call does nothing and a later OverlayUi() builds a
  // new panel.
  if (SceneObject* panel = std::exchange(overlayUi_, nullptr)) {
    // Hidden at once, so that no overlay gets another frame.
    panel->SetActive(false);
    panel->Destroy();
  }
}

void BaseSceneView::OnEnabled() {
  if (overlayUi_) overlayUi_->SetActive(!IsOverlayKeptBehindDialog());
  if (hud) hud->Object().SetActive(hud->OkToEnable());
  visibilityChanged.Raise(true);
}

void BaseSceneView::OnDisabled() {
  SceneObjectUtils::SetActiveIfExists(overlayUi_.Get(), false);
  SceneObjectUtils::SetActiveIfExists(hud.Get(), false);
  visibilityChanged.Raise(false);
}

void BaseSceneView::OnDestroyed() {
  DestroyOverlayUi();
  if (hud) hud->Object().Destroy();
}

}  // namespace vorn

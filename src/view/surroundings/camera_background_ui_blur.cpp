/*
 * Follows the root UI's dialog events and puts the scene's cameras to rest while the current
 * dialog wants a blurred background. UpdateForDialog acts only when that wish changes;
 * BlurOutCamera and ReenableCameras are the two sides of the switch, for the cameras, the world's
 * pause and isBlurred_ together.
 */
#include "view/surroundings/camera_background_ui_blur.h"

#include <algorithm>

#include "content/device/vorn_device.h"
#include "foundation/collections/lists.h"
#include "sim/world/tile_world.h"
#include "ui/backgrounds/background_ui_blur.h"
#include "ui/dialogs/root_ui.h"
#include "view/world/world_view.h"

namespace vorn {
namespace {

void SetShownWorldPaused(bool paused) {
  const WorldView* view = WorldView::Current();
  if (view && view->World()) view->World()->SetPausedForDialog(paused);
}

}  // namespace

void CameraBackgroundUIBlur::SetCameras(const std::vector<Handle<Camera>>& cameras) {
  cameras_.clear();
  for (const Handle<Camera>& camera : cameras) {
    if (!camera) continue;
    InsertSorted(cameras_, camera,
                 [](const auto& a, const auto& b) { return a->order < b->order; });
  }
}

void CameraBackgroundUIBlur::OnEnabled() {
  RootUI* root = RootUI::Find();
  if (!root) return;
  const auto update = [this](QVBaseDialog& dialog) { UpdateForDialog(&dialog); };
  onDialogs_.push_back(root->dialogOpened.Subscribe(update));
  onDialogs_.push_back(root->dialogRevealed.Subscribe(update));
  // The picture starts to go as soon as the last dialog begins to close, not when it is gone.
  onDialogs_.push_back(root->lastDialogCloseStarted.Subscribe([this] { RemoveBlur(); }));
  // A dialog may be open already, and no event will come for it.
  UpdateForDialog(root->GetCurrentDialog());
}

void CameraBackgroundUIBlur::OnDisabled() {
  // Unsubscribes first, so that no dialog can blur the cameras again while this is disabled.
  onDialogs_.clear();
  if (backdrop_) backdrop_->BlurOutImmediate();
  ReenableCameras();
}

void CameraBackgroundUIBlur::OnDestroyed() {
  if (backdrop_) backdrop_->Object().Destroy();
}

void CameraBackgroundUIBlur::UpdateForDialog(const QVBaseDialog* dialog) {
  const bool wanted = dialog && !dialog->IsClosed() && dialog->HasBlurredBackground();
  if (wanted != isBlurred_) wanted ? BlurOutCamera() : RemoveBlur();
}

void CameraBackgroundUIBlur::BlurOutCamera() {
  std::erase(cameras_, nullptr);
  // isBlurred_ stays false here, so the next dialog event tries again.
  if (cameras_.empty()) return;
  RootUI& root = RootUI::Instance();
  const bool canBlur = Service<VornDevice>().IsBlurSupported();
  if (canBlur || root.genericBackground) {
    if (!backdrop_) backdrop_ = &BackgroundUIBlur::Create(root.Object());
    // Only cameras that are on now are noted, so one that was off before stays off afterwards.
    std::ranges::copy_if(cameras_, std::back_inserter(resting_),
                         [](const Camera* camera) { return camera->IsEnabled(); });
    // The backdrop gets the cameras before they are switched off below. Without blur support it
    // shows the generic picture; without that either, the cameras stay on but are marked still.
    canBlur ? backdrop_->BlurOutCamera(cameras_) : backdrop_->BlurIn(root.genericBackground);
    for (Camera* camera : resting_) camera->SetEnabled(false);
  } else {
    for (Camera* camera : cameras_) camera->isStill = true;
  }
  SetShownWorldPaused(true);
  isBlurred_ = true;
}

void CameraBackgroundUIBlur::RemoveBlur() {
  ReenableCameras();
  if (backdrop_) backdrop_->BlurOut();
}

void CameraBackgroundUIBlur::ReenableCameras() {
  // Taking the list empties it, so a second call switches nothing on again.
  for (Camera* camera : std::exchange(resting_, {})) {
    if (camera) camera->SetEnabled(true);
  }
  for (Camera* camera : cameras_) {
    if (camera) camera->isStill = false;
  }
  SetShownWorldPaused(false);
  isBlurred_ = false;
}

}  // namespace vorn

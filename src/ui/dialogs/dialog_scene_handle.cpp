#include "ui/dialogs/dialog_scene_handle.h"

#include "ui/dialogs/qv_base_dialog.h"

namespace vorn {

void DialogSceneHandle::Setup(SceneObject& background, QVBaseDialog& dialog) {
  background_ = &background;
  dialog_ = &dialog;
  background.SetActive(IsActiveAndEnabled());
}

void DialogSceneHandle::OnEnabled() {
  if (background_) background_->SetActive(true);
}

// For one that is on another object than its dialog.
void DialogSceneHandle::OnFrame() {
  if (!dialog_) DestroyBackground();
}

void DialogSceneHandle::DestroyBackground() {
  if (background_) background_->Destroy();
  Unlink();
}

}  // namespace vorn

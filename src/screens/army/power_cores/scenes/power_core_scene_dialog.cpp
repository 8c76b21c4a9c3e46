/*
 * Reveals a dialog's panel with its sound, either when the scene asks for it or when a countdown
 * has run out.
 */
#include "screens/army/power_cores/scenes/power_core_scene_dialog.h"

#include "content/sound/sound.h"
#include "engine/scene/scene.h"
#include "engine/templates/settings.h"

namespace vorn {

void PowerCoreSceneDialog::Declare(Settings& settings) {
  BaseDialog::Declare(settings);
  settings.Require("panel", panel_);
  settings.Require("sting", sting_);
}

void PowerCoreSceneDialog::OnFrame() {
  BaseDialog::OnFrame();
  secondsLeft_ -= SceneClock().DeltaTime();
  if (secondsLeft_ <= 0) ShowUi();
}

void PowerCoreSceneDialog::ShowUi() {
  // Once the countdown is over this is called every frame, so the sound must not repeat.
  if (IsClosed() || panel_->IsActive()) return;
  panel_->SetActive(true);
  Service<Sound>().PostEvent(sting_);
}

}  // namespace vorn

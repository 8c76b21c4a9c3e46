/*
 * Switches the battle's controls over to a combiner and back. A combiner arrives either by the
 * attacker's event or by Resume, which looks for one in Setup and on each frame; both go through
 * Begin, which prepares the HUD and the camera and switches the mode on. The event of its death
 * switches it off. Setup has to come first, because it stores the click handler that Begin gives
 * to the technique buttons.
 */
#include "screens/battle/hud/combiner/combiner_mode.h"

#include <utility>

#include "content/sound/sound.h"
#include "engine/scene/scene_object_utils.h"
#include "engine/templates/settings.h"
#include "screens/battle/hud/combiner/battle_combiner_hud.h"
#include "screens/battle/hud/combiner/deploy_combiner_button.h"
#include "sim/battle/world_attacker_state.h"
#include "sim/world/tile_world.h"
#include "view/cameras/combiner_camera.h"
#include "view/world/world_view.h"

namespace vorn {

void CombinerMode::Declare(Settings& settings) {
  WorldDependent::Declare(settings);
  settings.Add("deployCombinerButton", deployCombinerButton_);
  settings.Add("combinerHud", combinerHud_);
  settings.Add("showOnCombinerMode", showOnCombinerMode_);
  settings.Add("hideOnCombinerMode", hideOnCombinerMode_);
}

void CombinerMode::Setup(std::function<void(BattleDeployButton&)> onClick) {
  onClick_ = std::move(onClick);
  // Setup needs a world that has an attacker state; both are dereferenced without a test.
  WorldAttackerState& attacker = *World()->AttackerState();
  if (deployCombinerButton_ && attacker.Combiner() &&
      World()->IsFeatureEnabled(ClientFeatureType::Combiners)) {
    deployCombinerButton_->SetCombiner(*attacker.Combiner());
    deployCombinerButton_->onClick = onClick_;
  }
  Listen(attacker.combinerTroopPreDeployed, [this](TileEntity& combiner) {
    // Begin goes first, since it is what sets combinerCam_ for the next line.
    Begin(combiner);
    combinerCam_->StartCameraTask(combiner);
    Service<Sound>().PostEvent("combiner_deploy_start");
  });
  Listen(attacker.combinerTroopKilled, [this](TileEntity&) { Switch(false); });
  Listen(World()->pauseChanged, [this](bool paused) {
    // The camera handle is empty until the first combiner has begun.
    if (!paused && combinerCam_) combinerCam_->CheckState();
  });
  // The starting state is set directly and not through Switch, so changed isn't raised for it.
  // Resume may then switch the mode on and raise it.
  SceneObjectUtils::SetAllActive(false, showOnCombinerMode_);
  SceneObjectUtils::SetAllActive(!attacker.CombinerActive(), hideOnCombinerMode_);
  Resume();
}

void CombinerMode::OnFrame() {
  if (deployCombinerButton_) {
    deployCombinerButton_->Object().SetActive(deployCombinerButton_->CanDeploy());
  }
  Resume();
}

// A battle that was restored may have one on the field already, or on its way there.
void CombinerMode::Resume() {
  const WorldAttackerState* attacker = World() ? World()->AttackerState() : nullptr;
  // While the mode is on nothing is looked up, which keeps the call on each frame from beginning
  // the same combiner again.
  TileEntity* combiner = isOn_ || !attacker ? nullptr : attacker->ActiveCombinerTroop();
  if (!combiner) return;
  Begin(*combiner);
  combinerCam_->ResumeCameraTask(*combiner);
}

void CombinerMode::OnDestroyed() {
  // The camera component sits on the view's object and wouldn't go with this one, so it is removed
  // here.
  if (combinerCam_) combinerCam_->Destroy();
}

// The camera's part is on the world's view, which goes on while dialogs hide the HUD.
void CombinerMode::Begin(TileEntity& combiner) {
  if (combinerHud_) {
    combinerHud_->Setup(combiner);
    for (DeployTechniqueButton* button : combinerHud_->DeployAbilityButtons()) {
      button->onClick = onClick_;
    }
  }
  // A second combiner in the same view reuses the component that is already there.
  combinerCam_ = &View()->Object().GetOrAdd<CombinerCamera>();
  Switch(true);
}

void CombinerMode::Switch(bool on) {
  SceneObjectUtils::SetAllActive(on, showOnCombinerMode_);
  SceneObjectUtils::SetAllActive(!on, hideOnCombinerMode_);
  // isOn_ and both groups of objects have their new state before changed is raised, so listeners
  // can rely on IsOn. Switching to the state it already has raises nothing.
  if (std::exchange(isOn_, on) != on) changed.Raise();
}

DeployTechniqueButton* CombinerMode::SelectedTechnique() const {
  if (!combinerHud_) return nullptr;
  for (DeployTechniqueButton* button : combinerHud_->DeployAbilityButtons()) {
    if (button->Selected()) return button;
  }
  return nullptr;
}

void CombinerMode::SelectTechnique(const BattleDeployButton* technique) {
  if (combinerHud_) combinerHud_->SetSelection(technique);
  if (!combinerCam_) return;
  // The selection is read back from the HUD, as the button passed in may belong elsewhere. The
  // camera then gets null and stops aiming at a technique.
  const DeployTechniqueButton* aimed = SelectedTechnique();
  combinerCam_->OnTechniqueButton(aimed ? aimed->Technique() : nullptr);
}

REGISTER_COMPONENT(CombinerMode);

}  // namespace vorn

// How BattleDeployer changes the HUD over to the combiner, and back when that falls.

#include "content/sound/sound.h"
#include "engine/scene/scene_object_utils.h"
#include "screens/battle_hud/combiner/battle_combiner_hud.h"
#include "screens/battle_hud/combiner/deploy_combiner_button.h"
#include "screens/battle_hud/deploy/battle_deployer.h"
#include "sim/battle/world_attacker_state.h"
#include "sim/world/tile_world.h"
#include "view/cameras/combiner_camera.h"

namespace vorn {

// Sets up the button if this attacker has a combiner and the feature is on, then follows the
// combiner through the battle.
void BattleDeployer::BuildCombinerButton() {
  WorldAttackerState& attacker = *World()->AttackerState();
  if (deployCombinerButton_ && attacker.Combiner() &&
      World()->IsFeatureEnabled(ClientFeatureType::Combiners)) {
    deployCombinerButton_->SetCombiner(*attacker.Combiner());
    deployCombinerButton_->onClick = ClickHandler();
  }
  RefreshCombinerButton();

  // CombinerSetUp has to come first, since it provides the camera that the next line uses.
  Listen(attacker.combinerTroopPreDeployed, [this](TileEntity& combiner) {
    CombinerSetUp(combiner);
    combinerCam_->StartCameraTask(combiner);
    Service<Sound>().PostEvent("combiner_deploy_start");
  });
  // Aiming ends before the HUD changes back, and then a troop's button is selected for the next
  // tap.
  Listen(attacker.combinerTroopKilled, [this](TileEntity&) {
    SetSelectedTroop(nullptr);
    SetCombinerMode(false);
    SelectNextTroopButton(nullptr);
  });
  // The camera is null until a combiner has been set up.
  Listen(World()->pauseChanged, [this](bool paused) {
    if (!paused && combinerCam_) combinerCam_->CheckState();
  });
  RestartCombiner();
}

void BattleDeployer::RefreshCombinerButton() {
  if (!deployCombinerButton_) return;
  deployCombinerButton_->Object().SetActive(deployCombinerButton_->CanDeploy());
}

// A battle that was restored may have its combiner on the field already.
void BattleDeployer::RestartCombiner() {
  TileEntity* combiner = World()->AttackerState()->ActiveCombinerTroop();
  // Without one this still switches the mode off, which puts both groups of objects into their
  // starting state.
  if (!combiner) return SetCombinerMode(false);
  CombinerSetUp(*combiner);
  combinerCam_->ResumeCameraTask(*combiner);
}

void BattleDeployer::CombinerSetUp(TileEntity& combiner) {
  SetSelectedTroop(nullptr);
  if (combinerHud_) {
    combinerHud_->Setup(combiner);
    for (DeployTechniqueButton* button : combinerHud_->DeployAbilityButtons()) {
      button->onClick = ClickHandler();
    }
  }
  SetCombinerMode(true);
  // A second combiner gets the same camera component, not another one.
  combinerCam_ = &Object().GetOrAdd<CombinerCamera>();
}

// The boost button is refreshed last because its visibility depends on combinerMode_, too.
void BattleDeployer::SetCombinerMode(bool on) {
  combinerMode_ = on;
  SceneObjectUtils::SetAllActive(on, showOnCombinerMode_);
  SceneObjectUtils::SetAllActive(!on, hideOnCombinerMode_);
  RefreshBoostButton();
}

}  // namespace vorn

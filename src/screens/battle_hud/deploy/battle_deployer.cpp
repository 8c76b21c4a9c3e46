/*
 * Runs the attacker's controls in a battle: it builds the buttons for troops and techniques, keeps
 * track of what is chosen, and turns taps into deployments or techniques. Clicks on the buttons
 * meet in OnDeployButtonClick, which settles the choice among troops, boost, combiner and
 * techniques. The director's events and the combiner mode can change that choice too. OnFrame
 * reads the input first and then draws what follows from the choice, such as the reach of the
 * chosen button.
 */
#include "screens/battle_hud/deploy/battle_deployer.h"

#include <algorithm>

#include "config/entities/troops.h"
#include "engine/input/input.h"
#include "engine/scene/scene_object_utils.h"
#include "engine/templates/settings.h"
#include "engine/widgets/text/label.h"
#include "engine/widgets/ui_utils.h"
#include "foundation/text/lang.h"
#include "model/army/squads/player_squads.h"
#include "records/config/combat.h"
#include "records/config/meta.h"
#include "screens/battle_hud/boosts/boost_choice.h"
#include "screens/battle_hud/boosts/deploy_boost_button.h"
#include "screens/battle_hud/combiner/combiner_mode.h"
#include "screens/battle_hud/combiner/deploy_combiner_button.h"
#include "screens/battle_hud/deploy/deploy_troop_button.h"
#include "screens/battle_hud/mana/battle_mana_bar.h"
#include "screens/battle_hud/markers/deploy_radius_view.h"
#include "screens/battle_hud/techniques/technique_info_tip.h"
#include "screens/battle_hud/techniques/technique_tap_controller.h"
#include "screens/battle_hud/techniques/troop_technique_button_controller.h"
#include "session/session.h"
#include "sim/battle/setups/world_setup.h"
#include "sim/battle/world_attacker_state.h"
#include "sim/world/tile_world.h"
#include "ui/dialogs/root_ui.h"
#include "ui/labels/populate_util.h"
#include "ui/prompts/prompts_manager.h"
#include "ui/visibility/boolean_switcher.h"
#include "view/cameras/iso_camera.h"
#include "view/world/world_view.h"

namespace vorn {
namespace {

// False for a battle without a campaign node or without a level, so there the user counts as the
// attacker.
bool UserIsDefending(const WorldSetup& setup) {
  const config::CampaignNode* node = setup.GetCampaignNode();
  return node && node->campaignLevel() && node->campaignLevel()->userIsDefender;
}

}  // namespace

void BattleDeployer::Declare(Settings& settings) {
  WorldDependent::Declare(settings);
  settings.Add("manaBar", manaBar_);
  settings.Require("troops", troops_);
  settings.Require("troopButton", troopButton_);
  settings.Add("deployTip", deployTip_);
  settings.Add("battleInProgressSwitcher", battleInProgressSwitcher_);
  settings.Require("techniqueButtons", techniqueButtons_);
  settings.Require("techniqueTapController", techniqueTapController_);
  settings.Add("techniqueInfoTip", techniqueInfoTip_);
  settings.Add("targetModeOverlay", targetModeOverlay_);
  settings.Add("targetTip", targetTip_);
}

// ---- Its life ----

void BattleDeployer::OnFirstFrame() {
  director_ = World()->BattleDirector();
  // Both must exist before the troop buttons are built, since SelectNextTroopButton asks boost_
  // for its button.
  boost_ = &Object().GetOrAdd<BoostChoice>();
  combiner_ = &Object().GetOrAdd<CombinerMode>();
  Listen(director_->stageChanged, [this](BattleDirectorStage stage) { HandleStageChanged(stage); });
  // New class ids change which troops may be chosen, so the choice starts over from the first
  // button.
  Listen(director_->onDeployableClassIdsSet, [this] { SelectNextTroopButton(nullptr); });
  Listen(director_->onCastleDestroyed, [this] { CastleDestroyed(); });
  if (View()) {
    // The camera may be dragged only where the UI doesn't block the touch. The function captures
    // nothing of this object, and OnDestroyed takes it away again.
    View()->camera->isDraggableHandle = [] {
      return !RootUI::IsTouchBlockedByUI(/*ignorePassThrough=*/false);
    };
  }

  // The listener hears only later changes, so the present stage is handled by hand. A HUD that
  // appears in a running battle is thereby set up as well.
  HandleStageChanged(director_->Stage());
  BuildTroopButtons();
  BuildTechniqueButtons();
  boost_->Setup(ClickHandler());
  // Turning the mode on puts the chosen troop away; turning it off chooses one again.
  Listen(combiner_->changed, [this] {
    SetSelectedTroop(nullptr);
    if (!combiner_->IsOn()) SelectNextTroopButton(nullptr);
  });
  combiner_->Setup(ClickHandler());
  if (manaBar_) manaBar_->Populate(*World());
  UpdateTips();
}

void BattleDeployer::OnFrame() {
  UpdateTips();
  CheckAbilities();
  UseWaitingTechnique();
  if (ReadTap()) HandleTap();
  // Escape is claimed only while a technique is chosen, and then just puts that away. Otherwise
  // the key is left to others.
  if (Input& input = Service<Input>(); input.KeyDown("Escape") && SelectedTechniqueButton()) {
    input.ClaimKey("Escape");
    SetSelectedTroop(nullptr);
  }
  DropUnusableTechnique();
  // This comes after the tap, the Escape key and the dropped technique, all of which can change
  // the choice, so the reach matches the choice of this same frame.
  ShowReach();
  ShowAimedMana();
  timeSinceAbilitiesVoice_ += SceneClock().DeltaTime();
}

void BattleDeployer::OnDestroyed() {
  if (negativeClickFeedback_) negativeClickFeedback_->Destroy();
  // A HUD that has taken this one's place has its own say about the camera.
  if (View() && View()->camera && !View()->hud) View()->camera->isDraggableHandle = nullptr;
}

void BattleDeployer::HandleStageChanged(BattleDirectorStage stage) {
  if (battleInProgressSwitcher_) {
    battleInProgressSwitcher_->SetSwitch(stage != BattleDirectorStage::NotStarted);
  }
  if (stage == BattleDirectorStage::Finished) return SetSelectedTroop(nullptr);
  // Only the start of the battle gets past this line.
  if (stage != BattleDirectorStage::Started) return;
  User().Squads().UpdateBattleSetups();
  if (manaBar_) manaBar_->winFromCastleDestroy = director_->winFromCastleDestroy;
}

void BattleDeployer::CastleDestroyed() {
  SetSelectedTroop(nullptr);
  if (View()) View()->RemoveAllTickRateMultipliers();
}

void BattleDeployer::UpdateTips() {
  const TileEntity* aiming = techniqueTapController_->GetSelectedUnit();
  const config::TechniqueTemplate* aimed = techniqueTapController_->GetSelectedTechniqueTemplate();
  // A technique for a location needs no unit as its target. For others the list of valid targets
  // decides which of the two tips appears. The technique is read only if a unit is aiming.
  const bool hasTarget =
      aiming && (aimed->targetsLocation || !GetValidTargetsForTroop(*aiming, *aimed).empty());
  SceneObjectUtils::SetActiveIfExists(targetModeOverlay_, aiming);
  if (aiming) {
    PopulateUtil::Populate(targetTip_, Lang::Tran(hasTarget ? "battle-aim" : "battle-aim-nothing"));
  }
  if (!deployTip_) return;
  const PromptsManager* prompts = PromptsManager::Find();
  const bool wouldDeploy = View() && !View()->IsShuttleEntering();
  deployTip_->SetActive(wouldDeploy && !combiner_->IsOn() && !director_->HasDeployedTroops() &&
                        !(prompts && prompts->HasOpenPrompt()) &&
                        !UserIsDefending(World()->Setup()));
}

// ---- What the next tap deploys ----

void BattleDeployer::BuildTroopButtons() {
  const TroopShuttle* shuttle = World()->AttackerState()->Shuttle();
  // An attacker without a shuttle gets no troop buttons.
  if (!shuttle) return;
  for (const ShuttleTroop& troop : shuttle->Troops()) {
    auto* button = UIUtils::AddChild(*troops_, *troopButton_).GetInChildren<DeployTroopButton>();
    if (!button) return;
    // The number of buttons so far is the index of the new one: 0 for the first, 1 for the second.
    button->SetTroop(troop, static_cast<int32_t>(deployTroopButtons_.size()));
    button->onClick = ClickHandler();
    deployTroopButtons_.push_back(button);
  }
  SelectNextTroopButton(nullptr);
}

void BattleDeployer::OnDeployButtonClick(BattleDeployButton& button) {
  if (auto* boost = boost_->Button()) boost->SetSelection(boost == &button);
  // Boost and combiner buttons pass this check too, and since they equal none of the troop
  // buttons, those are all deselected. A troop that is refused leaves the other troops and the
  // technique as they were, though the boost has been put away by then.
  if (CanSelectButton(button)) {
    for (DeployTroopButton* each : deployTroopButtons_) each->SetSelection(each == &button);
    SelectTechniqueButton(button.TroopTemplate(), &button);
  }
  if (auto* combiner = combiner_->Button()) combiner->SetSelection(combiner == &button);
  combiner_->SelectTechnique(&button);
  // Who has put something away goes on with his troops.
  const auto isChosen = [](const BattleDeployButton* each) { return each->Selected(); };
  if (!SelectedTechniqueButton() && std::ranges::none_of(LandingButtons(), isChosen)) {
    SelectNextTroopButton(nullptr);
  }
}

// Only troop buttons can be refused: when they are spent, or when the director names classes and
// the troop's is not among them. An empty list allows all classes, while a troop without a class
// fails against a list that isn't empty.
bool BattleDeployer::CanSelectButton(const BattleDeployButton& button) const {
  if (!dynamic_cast<const DeployTroopButton*>(&button)) return true;
  if (button.HaveSpent()) return false;
  const std::vector<std::string>& classIds = director_->DeployableClassIds();
  const config::TroopClass* troopClass = GetTroopClass(button.TroopTemplate());
  return classIds.empty() || (troopClass && std::ranges::count(classIds, troopClass->id) > 0);
}

// Chooses the first usable troop, beginning with the one just deployed and going round. With 4
// buttons and the third just deployed, the indices tried are 2, 3, 0, 1; it is passed over itself
// if it is spent. For null the search ends at 4, and 4 % 4 starts it at 0.
void BattleDeployer::SelectNextTroopButton(const BattleDeployButton* justDeployed) {
  const size_t count = deployTroopButtons_.size();
  const size_t start =
      std::ranges::find(deployTroopButtons_, justDeployed,
                        [](const auto& each) -> const BattleDeployButton* { return each.Get(); }) -
      deployTroopButtons_.begin();
  bool found = false;
  for (size_t i = 0; i < count; ++i) {
    DeployTroopButton& button = *deployTroopButtons_[(start + i) % count];
    const bool selected = !found && CanSelectButton(button);
    // The loop goes on after a hit, because the remaining buttons must be deselected.
    button.SetSelection(selected);
    found |= selected;
  }
  if (auto* boost = boost_->Button()) boost->SetSelection(false);
}

// The troops come first, then the boost and the combiner if they have buttons. ShowReach takes the
// first chosen one in this order.
std::vector<BattleDeployButton*> BattleDeployer::LandingButtons() const {
  std::vector<BattleDeployButton*> buttons(deployTroopButtons_.begin(), deployTroopButtons_.end());
  for (BattleDeployButton* button : {static_cast<BattleDeployButton*>(boost_->Button()),
                                     static_cast<BattleDeployButton*>(combiner_->Button())}) {
    if (button) buttons.push_back(button);
  }
  return buttons;
}

void BattleDeployer::ShowReach() {
  const BattleDeployButton* chosen = nullptr;
  // No reach is shown while a technique is aimed, the combiner mode is on or the shuttle is still
  // coming in.
  if (!SelectedTechniqueButton() && !combiner_->IsOn() && View() && !View()->IsShuttleEntering()) {
    for (const BattleDeployButton* button : LandingButtons()) {
      if (!chosen && button->Selected() && !button->HaveSpent()) chosen = button;
    }
  }
  // Called in each frame, so the marker is made anew only when another button is chosen, and the
  // old one is destroyed first.
  if (reachOf_ == chosen) return;
  HideReach();
  reachOf_ = chosen;
  reach_ = chosen ? chosen->MakeReach() : nullptr;
}

void BattleDeployer::HideReach() {
  // Forgetting the button makes the next ShowReach build a marker again, even for the same button.
  reachOf_ = nullptr;
  if (reach_) reach_->Object().Destroy();
}

REGISTER_COMPONENT(BattleDeployer);

}  // namespace vorn

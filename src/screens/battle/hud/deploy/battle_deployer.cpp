/*
 * Turns clicks on the deploy buttons and taps on the battlefield into landings and techniques. A
 * click decides what is selected; a tap then tries the selected button, a troop on the field or a
 * technique, in an order that depends on the selection, and a refused tap gives a sound and a
 * marker. After a success the next selectable troop is chosen. The first frame looks up the
 * director and the parts for boosts, techniques and the combiner, on which the other methods rely;
 * later frames renew the tips and the reach marker.
 */
#include "screens/battle/hud/deploy/battle_deployer.h"

#include <algorithm>

#include "config/entities/troops.h"
#include "config/game_data.h"
#include "content/loading/resource_loader.h"
#include "content/sound/sound.h"
#include "engine/input/input.h"
#include "engine/scene/scene_object_utils.h"
#include "engine/templates/settings.h"
#include "engine/widgets/ui_utils.h"
#include "model/army/squads/player_squads.h"
#include "records/config/combat.h"
#include "records/config/meta.h"
#include "records/config/ui.h"
#include "screens/battle/hud/boosts/boost_choice.h"
#include "screens/battle/hud/boosts/deploy_boost_button.h"
#include "screens/battle/hud/combiner/combiner_mode.h"
#include "screens/battle/hud/combiner/deploy_combiner_button.h"
#include "screens/battle/hud/deploy/deploy_troop_button.h"
#include "screens/battle/hud/deploy/negative_click.h"
#include "screens/battle/hud/mana/battle_mana_bar.h"
#include "screens/battle/hud/markers/deploy_radius_view.h"
#include "screens/battle/hud/techniques/technique_choice.h"
#include "session/session.h"
#include "sim/battle/inputs/world_inputs.h"
#include "sim/battle/setups/world_setup.h"
#include "sim/battle/world_attacker_state.h"
#include "sim/world/space/tile_map.h"
#include "sim/world/tile_world.h"
#include "ui/dialogs/escape_key.h"
#include "ui/dialogs/root_ui.h"
#include "ui/highlights/action_highlight_overlay.h"
#include "ui/prompts/prompts_manager.h"
#include "ui/visibility/boolean_switcher.h"
#include "view/cameras/iso_camera.h"
#include "view/world/tile_view_utils.h"
#include "view/world/world_view.h"

namespace vorn {
namespace {

constexpr Vector2 kCombinerArrowOffset = {0, 28};  // [units] from the middle of its card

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
  settings.Add("combinerIsLeftTip", combinerIsLeftTip_);
  settings.Add("battleInProgressSwitcher", battleInProgressSwitcher_);
}

// ---- Its life ----

void BattleDeployer::OnFirstFrame() {
  director_ = World()->BattleDirector();
  boost_ = &Object().GetOrAdd<BoostChoice>();
  combiner_ = &Object().GetOrAdd<CombinerMode>();
  techniques_ = Object().Get<TechniqueChoice>();
  // Used without a check, so the object must bring its own TechniqueChoice; the boost and combiner
  // parts are added if they are absent.
  techniques_->Setup(ClickHandler());
  Listen(techniques_->refused,
         [this](TryDeployResult result, Vector3 ground) { ShowRefusal(result, ground); });
  Listen(director_->stageChanged, [this](BattleDirectorStage stage) { HandleStageChanged(stage); });
  // A new list may rule out the troop that is selected, so the choice starts again from the first
  // card.
  Listen(director_->onDeployableClassIdsSet, [this] { SelectNextTroopButton(nullptr); });
  Listen(director_->onCastleDestroyed, [this] { CastleDestroyed(); });
  if (View()) {
    View()->camera->isDraggableHandle = [] {
      return !RootUI::IsTouchBlockedByUI(/*ignorePassThrough=*/false);
    };
  }

  // The listener hears only later changes, so the present stage is handled by hand. This needs the
  // techniques, which a finished battle deselects.
  HandleStageChanged(director_->Stage());
  // Ends by selecting a troop, which reads the director and the boost: both must be set by now.
  BuildTroopButtons();
  boost_->Setup(ClickHandler());
  Listen(combiner_->changed, [this] {
    techniques_->SelectTroop(nullptr);
    if (!combiner_->IsOn()) SelectNextTroopButton(nullptr);
  });
  combiner_->Setup(ClickHandler());
  if (manaBar_) manaBar_->Populate(*World());
  UpdateTips();
}

void BattleDeployer::OnFrame() {
  UpdateTips();
  // The tap is read first in the condition, so the reader runs in each frame; a tap made while the
  // shuttle enters is dropped.
  if (tap_.Read(World()->Tunables()) && View() && !View()->IsShuttleEntering()) HandleTap();
  if (techniques_->Selected()) AwaitEscape(*this, [this] { techniques_->SelectTroop(nullptr); });
  // Last, so that the marker already fits what the tap or Escape has changed in this frame.
  ShowReach();
}

void BattleDeployer::OnDestroyed() {
  if (combinerArrow_) combinerArrow_->Hide();
  if (negativeClickFeedback_) negativeClickFeedback_->Destroy();
  // A HUD that has taken this one's place has its own say about the camera.
  if (View() && View()->camera && !View()->hud) View()->camera->isDraggableHandle = nullptr;
}

void BattleDeployer::HandleStageChanged(BattleDirectorStage stage) {
  if (battleInProgressSwitcher_) {
    battleInProgressSwitcher_->SetSwitch(stage != BattleDirectorStage::NotStarted);
  }
  if (stage == BattleDirectorStage::Finished) return techniques_->SelectTroop(nullptr);
  if (stage != BattleDirectorStage::Started) return;
  User().Squads().UpdateBattleSetups();
  if (manaBar_) manaBar_->winFromCastleDestroy = director_->winFromCastleDestroy;
}

void BattleDeployer::CastleDestroyed() {
  techniques_->SelectTroop(nullptr);
  // Every multiplier goes, that of fast forward included.
  if (View()) View()->RemoveAllTickRateMultipliers();
}

void BattleDeployer::UpdateTips() {
  // Before the return below, for the arrow doesn't depend on the deploy tip.
  PointAtCombiner(AwaitsCombiner());
  if (!deployTip_) return;
  const PromptsManager* prompts = PromptsManager::Find();
  const bool wouldDeploy = View() && !View()->IsShuttleEntering();
  deployTip_->SetActive(wouldDeploy && !IsLeftToCombiner() && !director_->HasDeployedTroops() &&
                        !(prompts && prompts->HasOpenPrompt()) &&
                        !UserIsDefending(World()->Setup()));
}

// True when the combiner is all the attacker has left: the battle runs, all troops are deployed
// and none is on the field. Selecting its card ends this, and with it the arrow.
bool BattleDeployer::AwaitsCombiner() const {
  const DeployCombinerButton* button = combiner_->Button();
  return button && button->CanDeploy() && !button->Selected() &&
         director_->Stage() == BattleDirectorStage::Started && director_->AreAllTroopsDeployed() &&
         !World()->AttackerState()->HasAnybodyOnField();
}

void BattleDeployer::PointAtCombiner(bool wanted) {
  SceneObjectUtils::SetActiveIfExists(combinerIsLeftTip_, wanted);
  // The arrow itself records whether it is shown. This runs in each frame, and without the check
  // each would create another arrow.
  if (wanted == static_cast<bool>(combinerArrow_)) return;
  if (!wanted) return combinerArrow_->Hide();
  // There is a button here, for AwaitsCombiner is false without one.
  combinerArrow_ =
      ActionHighlightOverlay::CreateForUi(combiner_->Button()->Object(), kCombinerArrowOffset);
}

// ---- What the next tap deploys ----

void BattleDeployer::BuildTroopButtons() {
  const TroopShuttle* shuttle = World()->AttackerState()->Shuttle();
  if (!shuttle) return;
  for (const ShuttleTroop& troop : shuttle->Troops()) {
    auto* button = UIUtils::AddChild(*troops_, *troopButton_).GetInChildren<DeployTroopButton>();
    if (!button) return;
    // The index is the count of buttons before this one is added, so the first troop gets 0.
    button->SetTroop(troop, static_cast<int32_t>(deployTroopButtons_.size()));
    button->onClick = ClickHandler();
    deployTroopButtons_.push_back(button);
  }
  SelectNextTroopButton(nullptr);
}

void BattleDeployer::OnDeployButtonClick(BattleDeployButton& button) {
  if (auto* boost = boost_->Button()) boost->SetSelection(boost == &button);
  // A troop that can't be selected leaves the other troops as they are. A boost or the combiner
  // passes, and as no troop button equals it, all of them are deselected.
  if (CanSelectButton(button)) {
    for (DeployTroopButton* each : deployTroopButtons_) each->SetSelection(each == &button);
    techniques_->Select(button.TroopTemplate(), &button);
  }
  if (auto* combiner = combiner_->Button()) combiner->SetSelection(combiner == &button);
  combiner_->SelectTechnique(&button);
  // Who has put something away goes on with his troops.
  const auto isChosen = [](const BattleDeployButton* each) { return each->Selected(); };
  if (!techniques_->Selected() && std::ranges::none_of(LandingButtons(), isChosen)) {
    SelectNextTroopButton(nullptr);
  }
}

bool BattleDeployer::CanSelectButton(const BattleDeployButton& button) const {
  // Only troops are bound by what is spent and by the director's list of classes.
  if (!dynamic_cast<const DeployTroopButton*>(&button)) return true;
  if (button.HaveSpent()) return false;
  const std::vector<std::string>& classIds = director_->DeployableClassIds();
  const config::TroopClass* troopClass = GetTroopClass(button.TroopTemplate());
  // An empty list allows every class. With a list, a troop without a class is refused.
  return classIds.empty() || (troopClass && std::ranges::count(classIds, troopClass->id) > 0);
}

void BattleDeployer::SelectNextTroopButton(const BattleDeployButton* justDeployed) {
  const size_t count = deployTroopButtons_.size();
  // The search begins at the button just used, so a card that isn't spent yet stays selected. Of
  // four cards with the second just used, the order is 2, 3, 4, 1. If the button isn't among the
  // troops, as with null or a boost, start equals count and the remainder leads to the first card.
  const size_t start =
      std::ranges::find(deployTroopButtons_, justDeployed,
                        [](const auto& each) -> const BattleDeployButton* { return each.Get(); }) -
      deployTroopButtons_.begin();
  bool found = false;
  for (size_t i = 0; i < count; ++i) {
    DeployTroopButton& button = *deployTroopButtons_[(start + i) % count];
    // The first card that qualifies is selected and all others are deselected; if none qualifies,
    // none stays selected.
    const bool selected = !found && CanSelectButton(button);
    button.SetSelection(selected);
    found |= selected;
  }
  if (auto* boost = boost_->Button()) boost->SetSelection(false);
}

std::vector<BattleDeployButton*> BattleDeployer::LandingButtons() const {
  // The order matters: troops come first, then the boost, then the combiner, and both the reach
  // marker and a tap go through them in this order.
  std::vector<BattleDeployButton*> buttons(deployTroopButtons_.begin(), deployTroopButtons_.end());
  for (BattleDeployButton* button : {static_cast<BattleDeployButton*>(boost_->Button()),
                                     static_cast<BattleDeployButton*>(combiner_->Button())}) {
    if (button) buttons.push_back(button);
  }
  return buttons;
}

bool BattleDeployer::HoldsSpecial() const {
  const auto isHeld = [](const BattleDeployButton* button) {
    // One that is selected but can't be deployed doesn't count, so it doesn't keep taps from
    // selecting troops on the field.
    return button && button->Selected() && button->CanDeploy();
  };
  return isHeld(boost_->Button()) || isHeld(combiner_->Button());
}

bool BattleDeployer::IsLeftToCombiner() const {
  const WorldAttackerState& attacker = *World()->AttackerState();
  const DeployCombinerButton* button = combiner_->Button();
  // The tap only records the input, which takes effect in the next tick. Until then the button has
  // spent the combiner while the attacker still could; this covers that gap, and CombinerActive
  // the time after it.
  const bool isOrdered = button && button->HaveSpent() && attacker.CanSpendCombiner();
  return isOrdered || attacker.CombinerActive();
}

void BattleDeployer::ShowReach() {
  const BattleDeployButton* chosen = nullptr;
  if (!techniques_->Selected() && !IsLeftToCombiner() && View() && !View()->IsShuttleEntering()) {
    for (const BattleDeployButton* button : LandingButtons()) {
      if (!chosen && button->Selected() && !button->HaveSpent()) chosen = button;
    }
  }
  // The marker follows the mouse by itself, so it is made anew only when another button is chosen.
  if (reachOf_ == chosen) return;
  HideReach();
  reachOf_ = chosen;
  // May be null. The button is remembered all the same, so it isn't asked again in the next frame.
  reach_ = chosen ? chosen->MakeReach() : nullptr;
}

void BattleDeployer::HideReach() {
  reachOf_ = nullptr;
  if (reach_) reach_->Object().Destroy();
}

// ---- Taps on the battlefield ----

void BattleDeployer::HandleTap() {
  // What is chosen for landing goes first: a squad lands side by side, so a tap beside a troop need
  // not be meant for it. With a boost or the combiner in hand no tap is.
  std::optional<TryDeployResult> result;
  // With a technique selected the result stays empty, which is how the steps below know that
  // nothing has been tried yet.
  if (!techniques_->Selected()) result = DeploySelected();
  if (result == TryDeployResult::Success) return;
  // Reached after a failed landing too: a tap that selects a troop then shows no refusal.
  if (!HoldsSpecial() && techniques_->SelectTroopAt(TappedGround())) return;
  if (!result) {
    result =
        techniques_->TryUse(TappedGround(), [this](BattleDeployButton& button, Vector3 ground) {
          return DeployFromButton(button, ground);
        });
  }
  // Still empty only if a technique was selected and TryUse gave no answer; then the tap counts as
  // a landing after all. From here on the result has a value.
  if (!result) result = DeploySelected();
  if (result != TryDeployResult::Success && !AsksAboutBuilding()) {
    ShowRefusal(*result, TappedGround());
  }
}

// Until the battle begins, a tap on a building asks what that is.
bool BattleDeployer::AsksAboutBuilding() const {
  // Once the battle has begun, a tap on a building is refused like any other.
  if (director_->Stage() != BattleDirectorStage::NotStarted) return false;
  const Vector3 ground = TappedGround();
  const TileContainer* tile = World()->Tiles().Get(ground.x, ground.y);
  return View()->IsShuttleEntering() || (tile && tile->GetWallOrBuildingOrObstacle());
}

TryDeployResult BattleDeployer::DeploySelected() {
  if (IsLeftToCombiner()) return TryDeployResult::FailGeneric;
  // Taken before the loop, as the answer when nothing is selected: the player is told to choose
  // only if there is a troop he could choose.
  const bool couldChoose = std::ranges::any_of(
      deployTroopButtons_, [this](auto& each) { return CanSelectButton(*each); });
  TryDeployResult result =
      couldChoose ? TryDeployResult::FailNoneChosen : TryDeployResult::FailGeneric;
  for (BattleDeployButton* button : LandingButtons()) {
    if (!button->Selected() || button->HaveSpent()) continue;
    result = DeployFromButton(*button, TappedGround());
    // A success has already selected the next troop. Without the break, that one would land with
    // the same tap if it comes later in the list.
    if (result == TryDeployResult::Success) break;
  }
  return result;
}

Vector3 BattleDeployer::TappedGround() const {
  const Vector2 pointer = Service<Input>().PointerPosition();
  return World()->Inputs().GetDeployPositionFromView(
      [this](Vector3 pixel) {
        return View()->GetGroundPointFromScreen({pixel.x, pixel.y});
      },
      {pointer.x, pointer.y, 0}, /*withOffset=*/false);
}

TryDeployResult BattleDeployer::DeployFromButton(BattleDeployButton& button, Vector3 ground) {
  Logger::LogCh(LogChannels::Troops, "Attempting to deploy from", button.Object().name);
  const PromptsManager* prompts = PromptsManager::Find();
  // The current prompt is asked only when one is open; one that doesn't block deployment lets the
  // tap through.
  if (prompts && prompts->HasOpenPrompt() && prompts->GetCurrent()->BlocksDeployment()) {
    Logger::LogCh(LogChannels::Troops, "Blocked by a prompt");
    return TryDeployResult::FailGeneric;
  }

  const TryDeployResult result = button.TryDeploy({ground.x, ground.y});
  const bool success = result == TryDeployResult::Success;
  Logger::LogCh(LogChannels::Troops, "Deploy success:", success ? "True" : "False");
  if (success) {
    // Starts from this button, so a card with something left to deploy keeps the selection.
    SelectNextTroopButton(&button);
    techniques_->KeepQuiet();
  }
  return result;
}

// The marker with a text is used again and again; the plain one is made for each tap.
void BattleDeployer::ShowRefusal(TryDeployResult result, Vector3 ground) {
  constexpr float kPlainMarkerSeconds = 0.3f;
  Service<Sound>().PostEvent("button_refuse");
  const config::UIConfig& ui = Data().UIConfig();
  const bool withText = World()->IsFeatureEnabled(ClientFeatureType::TechniqueButtonShowsBusy) &&
                        ui.negativeClickFeedbackWithText();
  // Passed over only when the marker with a text exists already. A plain marker from the last tap
  // is replaced even if its 0.3 seconds aren't over.
  if (!withText || !negativeClickFeedback_) {
    if (negativeClickFeedback_) negativeClickFeedback_->Destroy();
    const auto* asset = withText ? ui.negativeClickFeedbackWithText() : ui.negativeClickFeedback();
    const auto* marker = asset ? Service<ResourceLoader>().Load<ObjectTemplate>(asset) : nullptr;
    // Without an asset, or if it doesn't load, the sound is the whole refusal.
    if (!marker) return;
    negativeClickFeedback_ = &marker->Instantiate();
  }

  if (!withText) {
    negativeClickFeedback_->SetPosition(TileViewUtils::ModelToView(ground));
    negativeClickFeedback_->Destroy(kPlainMarkerSeconds);
  } else if (auto* marker = negativeClickFeedback_->Get<NegativeClick>()) {
    marker->ShowAtPosition(ground, result);
  }
}

REGISTER_COMPONENT(BattleDeployer);

}  // namespace vorn

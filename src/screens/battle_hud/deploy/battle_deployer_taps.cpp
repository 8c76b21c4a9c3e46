// What BattleDeployer makes of a touch on the battlefield.

#include <algorithm>
#include <utility>

#include "config/game_data.h"
#include "content/loading/resource_loader.h"
#include "content/sound/sound.h"
#include "engine/input/input.h"
#include "records/config/ui.h"
#include "screens/battle_hud/combiner/combiner_mode.h"
#include "screens/battle_hud/deploy/battle_deployer.h"
#include "screens/battle_hud/deploy/deploy_troop_button.h"
#include "screens/battle_hud/deploy/negative_click.h"
#include "session/session.h"
#include "sim/battle/inputs/world_inputs.h"
#include "sim/world/tile_world.h"
#include "ui/dialogs/root_ui.h"
#include "ui/prompts/prompts_manager.h"
#include "view/world/tile_view_utils.h"
#include "view/world/world_view.h"

namespace vorn {

// Follows one press from frame to frame and judges it on release. Its hold grows by the shorter of
// scaled and real time: at double speed a real frame of 0.02 s adds 0.02, not 0.04, while in a
// slowed battle it adds less than 0.02.
bool BattleDeployer::ReadTap() {
  const Input& input = Service<Input>();
  if (input.PointerDown()) {
    press_ = Press{input.PointerPosition()};
    // A press that begins on the UI is forgotten at once, so its release can't count as a tap even
    // if it ends over the battlefield.
    if (RootUI::IsTouchHittingUI(/*ignorePassThrough=*/false)) press_.reset();
  } else if (press_ && !input.PointerUp()) {
    // The frame of the release doesn't count: if it was long, that would turn a tap into a hold.
    press_->held += std::min(SceneClock().DeltaTime(), SceneClock().UnscaledDeltaTime());
  }
  if (!input.PointerUp()) return false;
  // The press is taken out whatever the verdict, so a drag or a long hold leaves nothing behind
  // for the next release.
  const std::optional<Press> press = std::exchange(press_, std::nullopt);
  const GameFeatures& tunables = World()->Tunables();
  return press && Distance(press->pixel, input.PointerPosition()) < tunables.Deploy_ThresholdDist &&
         press->held < tunables.Deploy_ThresholdTime && View() && !View()->IsShuttleEntering();
}

// Tries the meanings of a tap in order and stops at the first that works. With no technique
// selected: landing, then selecting a troop. With one selected: selecting another troop, then the
// technique, then landing.
void BattleDeployer::HandleTap() {
  // What is chosen for landing goes first: a squad lands side by side, so a tap beside a troop need
  // not be meant for it.
  std::optional<TryDeployResult> result;
  if (!SelectedTechniqueButton()) result = DeploySelected();
  // An empty result doesn't equal Success, so with a technique selected this goes straight on to
  // the troops.
  if (result == TryDeployResult::Success || TryToSelectTroopAtMousePoint()) return;
  if (!result) result = TryDeployTechnique();
  // Reached without a result only if the technique had no valid target there. After this the
  // result is set, which the dereference below relies on.
  if (!result) result = DeploySelected();
  // Until the battle begins, a tap on a building asks what that is.
  if (result != TryDeployResult::Success && director_->Stage() != BattleDirectorStage::NotStarted) {
    ShowRefusal(*result, TappedGround());
  }
}

// Starts from the reason that holds if no button is tried: none was chosen although one could be,
// or nothing is left to choose. Each button tried replaces it, so a refusal tells of the last one.
TryDeployResult BattleDeployer::DeploySelected() {
  const bool couldChoose =
      !combiner_->IsOn() && std::ranges::any_of(deployTroopButtons_, [this](auto& each) {
        return CanSelectButton(*each);
      });
  TryDeployResult result =
      couldChoose ? TryDeployResult::FailNoneChosen : TryDeployResult::FailGeneric;
  for (BattleDeployButton* button : LandingButtons()) {
    if (!button->Selected() || button->HaveSpent()) continue;
    result = DeployFromButton(*button, TappedGround());
    // One tap deploys from one button at most.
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

// The common way to deploy for landings and techniques. Only a success moves the selection on and
// restarts the quiet time that CheckAbilities keeps.
TryDeployResult BattleDeployer::DeployFromButton(BattleDeployButton& button, Vector3 ground) {
  Logger::LogCh(LogChannels::Troops, "Attempting to deploy from", button.Object().name);
  const PromptsManager* prompts = PromptsManager::Find();
  if (prompts && prompts->HasOpenPrompt() && prompts->GetCurrent()->BlocksDeployment()) {
    Logger::LogCh(LogChannels::Troops, "Blocked by a prompt");
    return TryDeployResult::FailGeneric;
  }

  const TryDeployResult result = button.TryDeploy({ground.x, ground.y});
  const bool success = result == TryDeployResult::Success;
  Logger::LogCh(LogChannels::Troops, "Deploy success:", success ? "True" : "False");
  if (success) {
    SelectNextTroopButton(&button);
    timeSinceAbilitiesVoice_ = 0;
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
  // Without text the old marker is removed even if its time isn't over, so quick taps don't pile
  // markers up. With text this runs only while there is no marker yet.
  if (!withText || !negativeClickFeedback_) {
    if (negativeClickFeedback_) negativeClickFeedback_->Destroy();
    const auto* asset = withText ? ui.negativeClickFeedbackWithText() : ui.negativeClickFeedback();
    const auto* marker = asset ? Service<ResourceLoader>().Load<ObjectTemplate>(asset) : nullptr;
    // Without an asset the refusal is only heard.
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

}  // namespace vorn

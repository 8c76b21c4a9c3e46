/*
 * Fills a button with one troop, lands that troop at most once and then takes the button out of
 * the bar. SetTroop has to come first, because TryDeploy and MakeReach dereference the template
 * that it stores. A troop found already spent and one that has just landed both end in Spend,
 * which sets the flag that makes TryDeploy refuse from then on.
 */
#include "screens/battle/hud/deploy/deploy_troop_button.h"

#include "config/entities/assets.h"
#include "config/game_data.h"
#include "content/loading/resource_loader.h"
#include "engine/templates/settings.h"
#include "engine/widgets/text/label.h"
#include "model/army/troops/power_level.h"
#include "model/profile/player_env.h"
#include "screens/army/power_cores/power_core_indicator.h"
#include "screens/battle/hud/deploy/troop_tooltips.h"
#include "screens/battle/hud/markers/deploy_radius_view.h"
#include "screens/shared/portraits/portrait_panel_symbol.h"
#include "session/session.h"
#include "sim/battle/inputs/input_provider.h"
#include "sim/battle/world_attacker_state.h"
#include "sim/world/tile_world.h"
#include "ui/buttons/button_symbol.h"
#include "ui/labels/populate_util.h"

namespace vorn {
namespace {

std::string_view DeployVoiceOf(const config::TroopTemplate& troop) {
  return GetTroopDeploySoundEvent(troop.troopUpgradePath());
}

// Loads the sound under the same event name that TryDeploy later passes to ShowLanding, so that it
// is ready by the landing. Without an asset for it nothing is loaded.
void PreloadDeployVoice(const config::TroopTemplate& troop) {
  const std::string_view voice = DeployVoiceOf(troop);
  if (const config::MavelAsset* sound = GetTroopDepolySFXAsset(GetQueryEnv(User()), voice)) {
    Service<ResourceLoader>().LoadAudio(std::string(voice), sound, /*isVO=*/true);
  }
}

}  // namespace

void DeployTroopButton::Declare(Settings& settings) {
  BattleDeployButton::Declare(settings);
  settings.Require("portrait", portrait_);
  settings.Add("powerLabel", powerLabel_);
  settings.Add("powerCoreIndicator", powerCoreIndicator_);
  settings.Require("tooltipButton", tooltipButton_);
  settings.Require("tooltips", tooltips_);
}

void DeployTroopButton::SetTroop(const ShuttleTroop& troop, int32_t index) {
  troopTemplate_ = troop.troop;
  techniqueLevel_ = troop.to.techniqueLevel;

  portrait_->SetTemplate(*troopTemplate_);
  PopulateUtil::Populate(powerLabel_, GetTroopPowerText(User(), troopTemplate_));
  if (powerCoreIndicator_) {
    // An empty power core id only hides the indicator; Setup still runs, with whatever the lookup
    // gives for that id.
    powerCoreIndicator_->Object().SetActive(!troop.to.powerCoreTemplateId.empty());
    powerCoreIndicator_->Setup(Data().GetPowerCoreById(troop.to.powerCoreTemplateId));
  }
  tooltips_->Setup(troopTemplate_, troop.to, *tooltipButton_);
  // The key counts from 1: index 0 gives "troop-deploy-1".
  SetHighlightKey("troop-deploy-" + std::to_string(index + 1));

  // A troop that the battle already counts as spent turns the button off at once, and its voice
  // isn't loaded, since it won't land again from here.
  if (PrimaryWorld()->AttackerState()->HasSpentTroop(troopTemplate_)) return Spend();
  PreloadDeployVoice(*troopTemplate_);
}

TryDeployResult DeployTroopButton::TryDeploy(Vector2 tile) {
  TileWorld& world = *PrimaryWorld();
  // Both checks are needed: the order below only goes to the input provider, so until it is
  // carried out the attacker's state may still call the troop available. haveSpent_ refuses a
  // second tap in between.
  if (haveSpent_ || !world.AttackerState()->CanSpendTroop(troopTemplate_)) {
    return TryDeployResult::FailGeneric;
  }
  // The order and the effects use the place found here, not the tapped tile. Without a place the
  // function returns before Spend, so the player can try elsewhere.
  const std::optional<Vector2> place = FindLanding(*troopTemplate_, tile);
  if (!place) return TryDeployResult::FailNoRoom;
  Spend();
  ShowLanding(*troopTemplate_, *place, DeployVoiceOf(*troopTemplate_));
  world.InputProvider()->AddTroopDeploy(place->x, place->y, *troopTemplate_, techniqueLevel_);
  return TryDeployResult::Success;
}

DeployRadiusView* DeployTroopButton::MakeReach() const {
  return DeployTroopRadiusView::Create(*troopTemplate_);
}

// The flag and the disabled button take effect immediately; only the look changes over time.
void DeployTroopButton::Spend() {
  haveSpent_ = true;
  Button().Disable();
  portrait_->SetGrayScale(true);

  const GameFeatures& tunables = PrimaryWorld()->Tunables();
  const float scale = tunables.Hud_DeployedTroopButtonScale;
  TweenTo(Object(), &SceneObject::LocalScale, &SceneObject::SetLocalScale,
          Vector3{scale, scale, scale}, selectedScaleSeconds_)
      .With(Ease::kInOutSine);
  // The offset is relative to where the button stands. Both tweens last equally long, so hiding
  // the object when this one completes doesn't cut the shrinking short.
  TweenTo(Object(), &SceneObject::LocalPosition, &SceneObject::SetLocalPosition,
          Vector3{0, tunables.Hud_DeployedTroopButtonPositionVertical, 0}, selectedScaleSeconds_)
      .Relative()
      .With(Ease::kInOutSine)
      .OnComplete([&object = Object()] { object.SetActive(false); });
}

REGISTER_COMPONENT(DeployTroopButton);

}  // namespace vorn

/*
 * Shows one unit from a battle record and ties it to its entity in the running replay. Setup must
 * come first, since it resolves the record to a template, and that template is later used to look
 * up the entity. The entry doesn't move the camera itself: it raises an event when tapped, and its
 * owner tells it whether it is selected.
 */
#include "screens/battle/replay/troop_deployed.h"

#include "config/access/config.h"
#include "config/entities/troop_progress.h"
#include "config/entities/troops.h"
#include "config/game_data.h"
#include "engine/scene/scene_object_utils.h"
#include "engine/templates/settings.h"
#include "model/army/power_cores/power_core.h"
#include "records/net/model.h"
#include "screens/army/power_cores/power_core_indicator.h"
#include "screens/battle/hud/deploy/troop_tooltips.h"
#include "screens/shared/portraits/portrait_panel_symbol.h"
#include "session/session.h"
#include "sim/battle/battle_director.h"
#include "ui/buttons/button_symbol.h"
#include "ui/symbols/faction_specific_component.h"

namespace vorn {
namespace {

// As it was in that battle, whoever has fought it.
int32_t PowerOf(const config::TroopTemplate& troop, const model::BattleTroopTO& record) {
  // An empty or unknown core id means no core, so the power comes from the troop and its technique
  // level alone.
  if (!Data().GetPowerCoreById(record.powerCoreTemplateId)) {
    return GetTroopPower(&troop, record.techniqueLevel);
  }
  // The core is rebuilt from the recorded id and level, so later upgrades don't change the power
  // shown.
  const PowerCore core(Data(), record.powerCoreTemplateId, record.powerCoreLevel);
  return GetTroopPower(&troop, record.techniqueLevel, core.PowerMultiplier());
}

}  // namespace

void TroopDeployed::Declare(Settings& settings) {
  Component::Declare(settings);
  settings.Require("portrait", portrait_);
  settings.Add("clickedButton", clickedButton_);
  settings.Add("selectedRoot", selectedRoot_);
  settings.Add("cannotClickRoot", cannotClickRoot_);
  settings.Add("powerCoreIndicator", powerCoreIndicator_);
  settings.Add("tooltipButton", tooltipButton_);
  settings.Add("tooltips", tooltips_);
}

void TroopDeployed::OnCreated() {
  // With the feature off no handler is attached, so taps on the entry raise nothing.
  if (clickedButton_ && Config::IsFeatureEnabled(ClientFeatureType::ClickableReplayButtons)) {
    clickedButton_->AddOnClick(*this, [this] { clicked.Raise(); });
  }
}

void TroopDeployed::Setup(const model::BattleTroopTO& record) {
  troop_ = Data().GetTroopById(record.troopConfigId);
  // The recorded id may name a troop or a combiner level. The second lookup runs only if the first
  // finds nothing, so at most one of the two pointers is set; the methods below rely on that.
  combiner_ = troop_ ? nullptr : Data().GetCombinerLevelTemplateById(record.troopConfigId);
  if (troop_) {
    portrait_->SetTemplate(*troop_, /*greyedOut=*/false, PowerOf(*troop_, record));
    SetUpFactionVisuals(Object(), GetTroopFaction(troop_));
  } else if (combiner_) {
    portrait_->SetTemplate(*combiner_, /*greyedOut=*/false, /*ready=*/true);
    if (const auto* identity = combiner_->combiner()) {
      SetUpFactionVisuals(Object(), identity->faction());
    }
  } else {
    // The id is in neither table, for instance because the unit has left the config; the portrait
    // is given empty data so that it keeps nothing from an earlier record.
    portrait_->SetTemplateData({});
  }
  if (powerCoreIndicator_) {
    powerCoreIndicator_->Object().SetActive(!record.powerCoreTemplateId.empty());
    powerCoreIndicator_->Setup(Data().GetPowerCoreById(record.powerCoreTemplateId));
  }
  if (tooltips_ && tooltipButton_) tooltips_->Setup(troop_, record, *tooltipButton_);
  // An entry starts unselected, whatever it showed before.
  SetSelected(false);
}

// Null if Setup found neither a troop nor a combiner.
const config::EntityTemplate* TroopDeployed::Template() const {
  if (troop_) return troop_;
  return combiner_;
}

void TroopDeployed::SetSelected(bool selected) {
  SceneObjectUtils::SetActiveIfExists(selectedRoot_, selected);
}

TileEntity* TroopDeployed::FindUnit(const BattleDirector& director) const {
  return troop_ ? director.GetDeployedTroop(troop_) : director.GetDeployedCombiner(combiner_);
}

void TroopDeployed::RefreshForEntity(const BattleDirector& director) {
  // The unit is looked up anew each time, so the mark goes when it lands and comes back once the
  // director no longer finds it. The owner must therefore call this regularly.
  SceneObjectUtils::SetActiveIfExists(cannotClickRoot_, !FindUnit(director));
}

REGISTER_COMPONENT(TroopDeployed);

}  // namespace vorn

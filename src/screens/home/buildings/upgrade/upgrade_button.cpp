/*
 * Switches one button between a priced offer, a running job and the top level. UpdateForBuilding
 * picks the state from the building, though the setters can also be called directly. The finish
 * time tells the states apart: SetUpgrading stores it, the other two setters clear it, and while
 * it is set OnFrame works out the remaining time and the skip price again.
 */
#include "screens/home/buildings/upgrade/upgrade_button.h"

#include "engine/templates/settings.h"
#include "foundation/text/lang.h"
#include "foundation/time/time_span_text.h"
#include "model/requirements/time_cost.h"
#include "records/config/entity.h"
#include "session/session.h"
#include "sim/world/buildings/entity_building.h"
#include "ui/costs/multi_cost_button.h"
#include "ui/highlights/highlights_manager.h"
#include "ui/symbols/resource_amount_symbol.h"

namespace vorn {

void UpgradeButton::Declare(Settings& settings) {
  Component::Declare(settings);
  settings.Require("button", button_);
  settings.Add("lockedPrices", lockedPrices_);
  settings.Add("showsPrice", showsPrice_);
}

void UpgradeButton::UpdateForBuilding(const EntityBuilding& building) {
  const config::BuildingTemplate& level = building.Template();
  const config::BuildingTemplate* next = building.FindNextLevel();
  // An earlier call may have hidden the button, so it is shown again before the state is chosen.
  Object().SetActive(true);
  if (building.WorkInProgress() || next) {
    HighlightsManager::SetHighlightKeyForObject(Object(),
                                                "upgrade:" + level.buildingUpgradePath_id);
  }

  // A running job comes first, since a building at work may have a next level too and would
  // otherwise show that level's price.
  if (building.WorkInProgress()) return SetUpgrading(building.WorkFinishTime());
  if (next) return SetUpgradable(next->costs, next->level);
  // An obstacle is priced by its own template, as it has no next level; level 0 selects the
  // removal text.
  if (building.IsRemovableObstacle()) return SetUpgradable(level.costs, 0);
  SetEmpty();
  // With no next level, a building at level 5 keeps the button with its "Max level" text, while
  // one at level 1 loses it.
  Object().SetActive(level.level > 1);
}

void UpgradeButton::SetUpgrading(DateTime finishTime) {
  finishTime_ = finishTime;
  UpdateSkipTime();
}

void UpgradeButton::SetUpgradable(std::span<const config::Resource> costs, int32_t level) {
  // If the time stayed set, OnFrame would write the skip price over this offer.
  finishTime_.reset();
  if (!showsPrice_) costs = {};
  button_->SetupCosts(costs);
  ShowCosts(lockedPrices_, costs);
  button_->SetText(level < 1 ? Lang::Tran("removeObsticle", "REMOVE")
                             : Lang::Tran("upgradeToLevel", {{"level", std::to_string(level)}},
                                          "UPGRADE TO LEVEL [level]"));
}

void UpgradeButton::SetEmpty() {
  finishTime_.reset();
  button_->SetupCosts({});
  ShowCosts(lockedPrices_, {});
  button_->SetText(Lang::Tran("upgrade-maxlevel", "Max level"));
}

void UpgradeButton::OnFrame() {
  if (finishTime_ && Session::Find()) UpdateSkipTime();
}

void UpgradeButton::UpdateSkipTime() {
  using enum MultiCostButton::ButtonUse;
  const TimeSpan remaining = *finishTime_ - Online().Context().Now();
  // The finish time is kept once it has passed, so the button stays on its claim state until
  // another setter is called.
  if (remaining <= TimeSpan::zero()) {
    button_->SetupCosts({}, Claim);
    return button_->SetText(Lang::Tran("upgrade-complete", "UPGRADE COMPLETE"));
  }

  const std::string time = CreateFriendlyTimeSpanString(remaining, "");
  const config::Resource price = TimeCost::GetSkipPrice(Data(), remaining);
  // A price below 1 is offered as free, with its own button use and text but the same remaining
  // time.
  if (price.amount < 1) {
    button_->SetupCosts({}, Free);
    button_->SetText(Lang::Tran("skip-free", {{"time", time}}, "SKIP [time] FOR FREE"));
  } else {
    button_->SetupCost(price, Skip);
    button_->SetText(Lang::Tran("skip-time", {{"time", time}}, "SKIP [time]"));
  }
}

REGISTER_COMPONENT(UpgradeButton);

}  // namespace vorn

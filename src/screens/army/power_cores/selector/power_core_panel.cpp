/*
 * Redraws everything beside the grid from a PowerCoreChoice, which it reads and never changes.
 * Show is the one way in: it switches the parts that depend on whether a core is shown or fusion
 * is on, then leaves the details, the level bar with its stats, and the button to three helpers.
 * The panel remembers only the last core with its level and expiration time, to tell whether the
 * details must be filled again.
 */
#include "screens/army/power_cores/selector/power_core_panel.h"

#include "engine/scene/scene_object_utils.h"
#include "engine/templates/settings.h"
#include "foundation/text/lang.h"
#include "model/army/power_cores/power_core_rules.h"
#include "records/config/entity.h"
#include "screens/army/power_cores/power_core_menu_item.h"
#include "screens/army/power_cores/power_core_owner_panel.h"
#include "screens/army/power_cores/power_core_stats.h"
#include "screens/army/power_cores/selector/power_core_level_bar.h"
#include "session/session.h"
#include "ui/costs/multi_cost_button.h"
#include "ui/requirements/requirement_symbol.h"
#include "ui/stats/simple_stat_bar_symbol.h"

namespace vorn {
namespace {

using Action = PowerCoreChoice::Action;

std::string TextOf(Action action) {
  switch (action) {
    case Action::kEquip:
      return Lang::Tran("powercore-equip", "Equip");
    case Action::kUnequip:
      return Lang::Tran("powercore-unequip", "Unequip");
    case Action::kSwap:
      return Lang::Tran("powercore-swap", "Swap");
    case Action::kFuse:
      return Lang::Tran("powercore-fuse", "Fuse");
    case Action::kFindInCrystals:
      return Lang::Tran("powercore-find-in-crystals", "find in crystals");
    case Action::kWait:
      return Lang::Tran("powercore-botoncooldown", "Unavailable");
    case Action::kComingSoon:
    case Action::kNone:
      break;
  }
  // Neither of these has a text of its own: kNone hides the button's surroundings, and kComingSoon
  // is told by the label that ShowOffer sets.
  return {};
}

}  // namespace

void PowerCorePanel::Declare(Settings& settings) {
  Component::Declare(settings);
  settings.Require("hideIfNoPowerCores", hideIfNoPowerCores_);
  settings.Require("nothing", nothing_);
  settings.Require("details", details_);
  settings.Require("coreOwner", coreOwner_);
  settings.Require("levelBar", levelBar_);
  settings.Require("statBars", statBars_);
  settings.Require("description", description_);
  settings.Require("whileFusing", whileFusing_);
  settings.Require("fusionDisabledButton", fusionDisabledButton_);
  settings.Require("comingSoon", comingSoon_);
  settings.Require("actionButton", actionButton_);
  settings.Require("atBuilding", atBuilding_);
}

void PowerCorePanel::Show(const PowerCoreChoice& choice) {
  SceneObjectUtils::SetAllActive(choice.Shown() != nullptr, hideIfNoPowerCores_);
  nothing_->SetActive(!choice.Shown());
  if (choice.Shown()) ShowCore(choice.Shown());
  // This runs without a core too, and then passes null.
  coreOwner_->Populate(choice.Shown().get());
  SceneObjectUtils::SetAllActive(choice.IsFusing(), whileFusing_);
  fusionDisabledButton_->SetActive(!choice.IsFusing() && choice.CanFuse());
  ShowFusion(choice);
  ShowOffer(choice);
}

void PowerCorePanel::ShowCore(const std::shared_ptr<PowerCore>& core) {
  const model::PowerCoreLevelTO& record = core->LevelTO();
  // Comparing pointers is not enough, for the same core can come back with other values. One that
  // went from level 3 to 4 is still core_, but its details must be filled anew.
  const bool hasChanged =
      record.powerCoreLevel != level_ || record.expirationTime != expirationTime_;
  if (core != core_ || hasChanged) details_->Populate(core.get());
  core_ = core;
  level_ = record.powerCoreLevel;
  expirationTime_ = record.expirationTime;
}

void PowerCorePanel::ShowFusion(const PowerCoreChoice& choice) {
  description_->SetActive(!choice.IsFusing());
  // All rows are hidden first, so both early returns below leave none from an earlier preview on
  // the screen.
  for (SimpleStatBarSymbol* row : statBars_) row->Object().SetActive(false);
  const std::shared_ptr<PowerCore>& core = choice.Shown();
  levelBar_->Object().SetActive(core && IsPowerCoreAvailable(Online().Context(), *core));
  // The bar is inactive when there is no core, so this return also guards the uses of core below.
  if (!levelBar_->Object().IsActive()) return;
  if (!choice.IsFusing()) return levelBar_->Show(core);
  const PowerCore::XPGain gain = choice.GetFusion().gain;
  levelBar_->Preview(gain);
  // The rows compare the present level with the one that fusing would reach, such as 3 with 5.
  ShowCoreStats(statBars_, *core->Template(), core->LevelTO().powerCoreLevel, gain.newLevel);
}

void PowerCorePanel::ShowOffer(const PowerCoreChoice& choice) {
  const PowerCoreChoice::Offer offer = choice.GetOffer();
  // For kNone the whole symbol goes. Otherwise it stays, and counts as unmet only for kComingSoon,
  // which is when the label set below matters.
  comingSoon_->Object().SetActive(offer.action != Action::kNone);
  comingSoon_->SetMet(offer.action != Action::kComingSoon);
  comingSoon_->SetLabelOverride(Lang::Tran("powercore-botcomingsoon", "coming soon"));
  actionButton_->SetupCosts(offer.costs);
  actionButton_->SetText(TextOf(offer.action));
  // Only a wait disables the button. With kComingSoon it stays enabled, but AcceptOffer does
  // nothing for it.
  actionButton_->SetButtonEnabled(MultiCostButton::ButtonUse::Regular,
                                  offer.action != Action::kWait);
  atBuilding_->SetActive(choice.IsGivenAtBuilding());
}

REGISTER_COMPONENT(PowerCorePanel);

}  // namespace vorn

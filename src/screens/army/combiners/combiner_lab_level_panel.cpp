/*
 * Turns one combiner into the texts, bars, costs and timer of the level side. Setup stores the
 * combiner and then pushes its state into the widgets in one pass; nothing here watches for later
 * changes. The decisions come from CombinerLabLevelPresentation objects made on the spot, so a tap
 * is judged by the combiner's state at that moment and not by what was last drawn.
 */
#include "screens/army/combiners/combiner_lab_level_panel.h"

#include "engine/templates/component_class.h"
#include "engine/templates/settings.h"
#include "engine/widgets/text/label.h"
#include "foundation/text/lang.h"
#include "foundation/text/number_text.h"
#include "model/army/combiners/combiner.h"
#include "records/config/entity.h"
#include "screens/army/combiners/combiner_lab_level_presentation.h"
#include "screens/army/combiners/combiner_lab_timer.h"
#include "screens/army/combiners/combiner_texts.h"
#include "ui/costs/multi_cost_button.h"
#include "ui/labels/populate_util.h"
#include "ui/requirements/requirement_symbol.h"
#include "ui/stats/simple_stat_bar_symbol.h"

namespace vorn {

void CombinerLabLevelPanel::Declare(Settings& settings) {
  Component::Declare(settings);
  settings.Require("level", level_);
  settings.Add("powerLabel", powerLabel_);
  settings.Require("health", health_);
  settings.Require("damage", damage_);
  settings.Require("waitsFor", waitsFor_);
  settings.Require("requirement", requirement_);
  settings.Require("levelUpButton", levelUpButton_);
  settings.Require("greyButton", greyButton_);
  settings.Require("timeToUnlockHolder", timeToUnlockHolder_);
  settings.Require("timeToUnlockLabel", timeToUnlockLabel_);
  settings.Require("timer", timer_);
  settings.Action("LevelUpButtonClick", this, &CombinerLabLevelPanel::LevelUpButtonClick);
}

void CombinerLabLevelPanel::Setup(const Combiner& combiner) {
  // Kept as a pointer and used again by the click, so the combiner must stay alive until Setup is
  // given another one.
  combiner_ = &combiner;
  ShowStats();
  ShowButton();
}

void CombinerLabLevelPanel::ShowStats() {
  const config::CombinerLevelTemplate* level = combiner_->LevelTemplate();
  const config::CombinerLevelTemplate* next = combiner_->GetNextLevelTemplate();
  // Without a level template the texts and bars keep their previous content, while Setup still
  // goes on to refresh the button.
  if (!level) return;
  level_->SetText(CombinerLabLevelPresentation(*combiner_).LevelText());
  PopulateUtil::Populate(powerLabel_, CombinerTexts::GetPower(*combiner_));

  const std::string max = Lang::Tran("troopxp-max", "MAX");
  health_->SetName("stat-health");
  health_->SetValueString(AddCommasToNumber(level->hp));
  // At the top level there is no next template, and MAX stands in place of the second figure.
  health_->SetSecondaryValueString(next ? AddCommasToNumber(next->hp) : max);
  damage_->SetName("stat-damage");
  damage_->SetValueString(CombinerTexts::InPercent(CombinerTexts::GetDamagePercent(*level)));
  damage_->SetSecondaryValueString(
      next ? CombinerTexts::InPercent(CombinerTexts::GetDamagePercent(*next)) : max);
}

void CombinerLabLevelPanel::ShowButton() {
  const CombinerLabLevelPresentation level(*combiner_);
  PopulateUtil::Activate(waitsFor_, level.WaitsForText());
  requirement_->SetRequirements(level.LevelUpRequirements(), {.resources = true, .builders = true});
  const bool isGrey = level.DisableLevelUpButton();
  // Exactly one of the two buttons is active. The grey one needs no Skip use below, because
  // DisableLevelUpButton is false while a level-up runs.
  levelUpButton_->Object().SetActive(!isGrey);
  greyButton_->Object().SetActive(isGrey);
  using enum MultiCostButton::ButtonUse;
  const std::optional<DateTime> finishAt = level.TimerOperationFinishAt();
  levelUpButton_->SetupCosts(level.ButtonCosts(), finishAt ? Skip : Regular);
  greyButton_->SetupCosts(level.ButtonCosts());

  const std::string time = level.TotalTimeToLevelUp();
  timeToUnlockHolder_->SetActive(!time.empty());
  timeToUnlockLabel_->SetText(time);
  // An empty finish time is passed on too, so the timer also learns that nothing is running.
  timer_->Show(finishAt);
}

void CombinerLabLevelPanel::LevelUpButtonClick() {
  // A tap before the first Setup does nothing.
  if (combiner_) CombinerLabLevelPresentation(*combiner_).LevelUpButtonClick();
}

REGISTER_COMPONENT(CombinerLabLevelPanel);

}  // namespace vorn

/*
 * Turns a troop's stored level and experience into a status label, a progress bar and at most one
 * button. Setup works out the current template and the next, lets ShowExperience fill the bar and
 * its numbers, and then decides between the buttons. ShowButtons only changes a flag and runs
 * Setup again for the same path. The order inside Setup counts, for it may switch off a bar that
 * ShowExperience has just switched on.
 */
#include "screens/army/troops/page/troop_upgrade_control.h"

#include "config/entities/levels.h"
#include "config/entities/troop_progress.h"
#include "config/game_data.h"
#include "engine/scene/scene_object_utils.h"
#include "engine/templates/settings.h"
#include "engine/widgets/controls/progress_bar.h"
#include "engine/widgets/text/label.h"
#include "foundation/text/lang.h"
#include "foundation/text/number_text.h"
#include "records/config/entity.h"
#include "screens/army/troops/troop_status_enabler.h"
#include "session/session.h"
#include "ui/buttons/button_symbol.h"
#include "ui/costs/multi_cost_button.h"
#include "ui/labels/populate_util.h"

namespace vorn {

using SceneObjectUtils::SetActiveIfExists;

void TroopUpgradeControl::Declare(Settings& settings) {
  BaseTroopComponent::Declare(settings);
  settings.Add("levelStatusLabel", levelStatusLabel_);
  settings.Add("readyToLevelLabel", readyToLevelLabel_);
  settings.Require("xpProgressBar", xpProgressBar_);
  settings.Add("currentCumulativeXPLabel", currentCumulativeXPLabel_);
  settings.Add("nextLevelXPContainer", nextLevelXPContainer_);
  settings.Add("nextLevelXPLabel", nextLevelXPLabel_);
  settings.Require("buttonContainer", buttonContainer_);
  settings.Require("workshopButton", workshopButton_);
  settings.Require("levelUpButton", levelUpButton_);
  settings.Add("getSparkButton", getSparkButton_);
}

void TroopUpgradeControl::ShowButtons(bool show) {
  showsButtons_ = show;
  Setup(UpgradePath());
}

void TroopUpgradeControl::Setup(const config::TroopUpgradePath* upgradePath) {
  BaseTroopComponent::Setup(upgradePath);
  const OwnedTroop owned = GetOwnedTroop();
  const TroopState state = GetTroopState(Online().Context(), owned.get());
  const config::TroopTemplate* current = GetTemplate(Data(), owned.get());
  // If the owned troop yields no template, the path's level at index 0 stands in, and the level
  // after it can then serve as the target.
  if (!current) current = GetTroopLevel(Data(), upgradePath, 0);
  const config::TroopTemplate* target = GetTargetTemplate(Data(), owned.get());
  if (!target) target = GetNextLevel(Data(), current);

  const bool isLocked = IsLocked(Data(), owned.get());
  if (isLocked) {
    PopulateUtil::Tran(levelStatusLabel_, "zarnite-availability-locked", "Locked");
  } else {
    PopulateUtil::Populate(
        levelStatusLabel_,
        Lang::Tran("level-number-of-number",
                   {{"Numerator", AddCommasToNumber(current->level)},
                    {"Denominator", AddCommasToNumber(GetNextCap(Data(), *current))}},
                   "Level [Numerator] / [Denominator]"));
  }
  if (current) ShowExperience(*current, target);

  // A target with a troopStage is ready whatever the experience. A plain level that requires 100
  // is ready at 120 and not at 80. A troop that is locked or busy is ready for neither.
  const bool isReady = !isLocked && target && !HasState(state, TroopState::BusyDoingSomething) &&
                       (target->troopStage || owned->xp >= target->xpRequired);
  const bool takesWorkshop = isReady && target->troopStage;
  const bool isEarned = isReady && !takesWorkshop;
  SetActiveIfExists(readyToLevelLabel_, isEarned);
  // Must come after ShowExperience, which switches the bar on whenever there is a target. The bar
  // gives way only where the layout has the label that replaces it.
  if (readyToLevelLabel_ && isEarned) xpProgressBar_->Object().SetActive(false);
  workshopButton_->Object().SetActive(takesWorkshop);
  levelUpButton_->Object().SetActive(isEarned);
  if (isEarned) levelUpButton_->SetupCosts(target->costs);
  SetActiveIfExists(getSparkButton_, isLocked);
  // A locked troop opens the container only if the layout has getSparkButton_, for the other two
  // buttons are off then.
  buttonContainer_->SetActive(showsButtons_ && (isReady || (getSparkButton_ && isLocked)));

  // Inactive children count too, so that one that is switched off now still learns of the new
  // state.
  for (auto* enabler : Object().GetAllInChildren<TroopStatusEnabler>(Inactive::kInclude)) {
    enabler->Setup(state, /*isSelected=*/true);
  }
}

// A stage asks for no experience beyond what led to it, so its mark would lie behind the troop.
void TroopUpgradeControl::ShowExperience(const config::TroopTemplate& current,
                                         const config::TroopTemplate* target) {
  const OwnedTroop owned = GetOwnedTroop();
  const int32_t xp = owned ? owned->xp : 0;
  // The stored xp counts from the current level, while the labels count from the start. With a
  // base of 500, an xp of 40 and 100 required they show 540 and 600, and the bar stands at 0.4.
  const int64_t base = GetCumulativeXPRequired(Data(), current);
  const bool isAhead = target && xp < target->xpRequired;
  PopulateUtil::Populate(currentCumulativeXPLabel_, base + xp);
  SetActiveIfExists(nextLevelXPContainer_, isAhead);
  if (isAhead) PopulateUtil::Populate(nextLevelXPLabel_, base + target->xpRequired);
  xpProgressBar_->Object().SetActive(target != nullptr);
  // Full when there is no target or the xp suffices. isAhead means that xpRequired exceeds xp, so
  // with an xp of 0 or more the divisor is above 0.
  xpProgressBar_->SetValue(isAhead ? static_cast<float>(xp) / target->xpRequired : 1);
}

REGISTER_COMPONENT(TroopUpgradeControl);

}  // namespace vorn

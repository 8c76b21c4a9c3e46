/*
 * Follows a troop's running stage upgrade and offers one button to end it. SetUp binds the button
 * and gives it the finish time, and OnFrame swaps the progress text for the completed object once
 * the stage is finished. The click handler reads the owned troop and the clock again and then
 * finishes, pays or refuses. Whichever it does, the dialog closes.
 */
#include "screens/army/troops/waiting/skip_troop_upgrade_dialog.h"

#include "config/entities/troop_progress.h"
#include "config/entities/troops.h"
#include "config/game_data.h"
#include "engine/scene/scene_object_utils.h"
#include "engine/templates/settings.h"
#include "engine/widgets/text/label.h"
#include "foundation/text/lang.h"
#include "model/army/troops/player_troops.h"
#include "model/requirements/time_cost.h"
#include "net/commands/army/troop_commands.h"
#include "records/config/ui.h"
#include "screens/army/workshop/upgrade_troop_complete_dialog.h"
#include "screens/home/buildings/upgrade/upgrade_button.h"
#include "screens/shared/portraits/portrait_panel_symbol.h"
#include "session/session.h"
#include "ui/costs/multi_cost_button.h"
#include "ui/dialogs/basic_dialog.h"
#include "ui/symbols/faction_specific_component.h"

namespace vorn {

using SceneObjectUtils::SetActiveIfExists;

SkipTroopUpgradeDialog* SkipTroopUpgradeDialog::Show(const config::TroopTemplate& troop) {
  // Null also means that this kind of dialog is already the current one, so a null result need not
  // be a failure to load.
  if (dynamic_cast<SkipTroopUpgradeDialog*>(RootUI::Instance().GetCurrentDialog())) return nullptr;
  auto* dialog =
      RootUI::LoadShowDialog<SkipTroopUpgradeDialog>(&config::UIConfig::skipTroopUpgradeDialog);
  if (dialog) dialog->SetUp(troop);
  return dialog;
}

void SkipTroopUpgradeDialog::Declare(Settings& settings) {
  BaseDialog::Declare(settings);
  settings.Require("face", face_);
  settings.Require("upgradeInProgressLabel", upgradeInProgressLabel_);
  settings.Add("complete", complete_);
  settings.Require("finishUpgradeButton", finishUpgradeButton_);
}

void SkipTroopUpgradeDialog::SetUp(const config::TroopTemplate& troop) {
  troop_ = &troop;
  const config::FactionConfig* faction = GetTroopFaction(&troop);
  // A troop without a faction passes an empty id for the text.
  upgradeInProgressLabel_->SetText(
      Lang::TranForFaction("skip-upgrade-description", faction ? faction->id : ""));
  face_->SetTemplate(troop);
  SetUpFactionVisuals(Object(), faction);
  // The click handler goes on the cost button inside the upgrade button, replacing what was bound
  // there.
  finishUpgradeButton_->MultiButton().ResetOnClick(*this, [this] { UpgradeButtonClicked(); });
  finishUpgradeButton_->SetUpgrading(GetUpgradingFinishTime(Data(), FindOwned().get()));
}

void SkipTroopUpgradeDialog::OnFrame() {
  BaseDialog::OnFrame();
  if (IsClosed() || !troop_) return;
  // Asked anew in each frame, so the two objects change places as soon as the time is up, without
  // a signal.
  const bool isUp = IsUpgradeStageFinished(Data(), FindOwned().get(), Online().Context().Now());
  upgradeInProgressLabel_->Object().SetActive(!isUp);
  SetActiveIfExists(complete_, isUp);
}

OwnedTroop SkipTroopUpgradeDialog::FindOwned() const {
  // The lookup goes by upgrade path, not by troop_->id, so the commands below take their id from
  // the owned record.
  return User().Troops().GetTroopLevelByUpgradePathId(troop_->troopUpgradePath_id);
}

void SkipTroopUpgradeDialog::UpgradeButtonClicked() {
  const config::TroopTemplate* reached = nullptr;
  const OwnedTroop owned = FindOwned();
  // One reading of the clock serves both the remaining time and the time sent with the finish
  // command, so the two can't disagree.
  const DateTime now = Online().Context().Now();
  const TimeSpan remaining = GetUpgradingFinishTime(Data(), owned.get()) - now;
  // A start time of 0 means that no stage upgrade is running, so there is nothing to finish or pay
  // for.
  if (!owned || owned->upgradeStageStartTime == 0) {
    // It was finished behind the dialog's back.
  } else if (remaining <= TimeSpan::zero()) {
    FinishUpgradeTroopStageCommand::StartSequence(Online(), owned->troopId, DateTimeToUnixMs(now));
  } else if (!User().resources.CanAfford(TimeCost::GetSkipPrice(Data(), remaining))) {
    BasicDialog::Show(
        Lang::Tran("not-enough-premium-to-skip-armoury", "Not enough kalvoran coins"));
  } else {
    reached = PayToSkipUpgradeTroopStageCommand::StartSequence(Online(), owned->troopId);
  }
  Close();
  // Only the paid skip sets reached, so the other branches open no completion dialog here. This
  // dialog is closed first, so that it doesn't remain beneath the new one.
  if (reached) UpgradeTroopCompleteDialog::Show(*reached, /*weaponUpgrade=*/true);
}

REGISTER_COMPONENT(SkipTroopUpgradeDialog);

}  // namespace vorn

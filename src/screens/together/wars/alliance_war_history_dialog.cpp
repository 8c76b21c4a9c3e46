/*
 * Opens the dialog on a past war and fills its two panels, the scores and the players, from the
 * same alliance and contest record.
 */
#include "screens/together/wars/alliance_war_history_dialog.h"

#include "engine/templates/settings.h"
#include "records/config/ui.h"
#include "screens/together/wars/alliance_raid_score_summary.h"
#include "screens/together/wars/war_players_leaderboard.h"

namespace vorn {

AllianceWarHistoryDialog* AllianceWarHistoryDialog::Show(Alliance& alliance,
                                                         const model::ContestTO& war) {
  auto* dialog =
      RootUI::LoadShowDialog<AllianceWarHistoryDialog>(&config::UIConfig::warHistoryDialog);
  // If no dialog could be made, nothing is filled, and a caller that wants to use the result has
  // to check it.
  if (!dialog) return nullptr;
  dialog->scoreSummary_->Populate(alliance, war);
  dialog->players_->ShowPast(alliance, war);
  return dialog;
}

void AllianceWarHistoryDialog::Declare(Settings& settings) {
  BaseDialog::Declare(settings);
  settings.Require("scoreSummary", scoreSummary_);
  settings.Require("players", players_);
}

REGISTER_COMPONENT(AllianceWarHistoryDialog);

}  // namespace vorn

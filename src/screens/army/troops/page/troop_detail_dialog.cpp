/*
 * Pages through lines of troops and shows the player's level of each in a detail panel, with or
 * without upgrade buttons. SetTroops must come first, as it gives the pager its lines.
 */
#include "screens/army/troops/page/troop_detail_dialog.h"

#include "config/game_data.h"
#include "engine/templates/settings.h"
#include "model/army/troops/player_troops.h"
#include "records/config/entity.h"
#include "screens/army/troops/page/troop_detail_panel.h"
#include "session/session.h"

namespace vorn {

void TroopDetailDialog::Declare(Settings& settings) {
  BaseDialog::Declare(settings);
  settings.Require("details", details_);
  settings.Require("pager", pager_);
}

void TroopDetailDialog::SetTroops(TroopPager::Lines lines, const config::TroopUpgradePath& shown) {
  pager_->Setup(std::move(lines), &shown, [this] { ShowTroop(); });
  ShowTroop();
}

void TroopDetailDialog::ShowTroop() {
  const config::TroopUpgradePath* line = pager_->Shown();
  const config::TroopTemplate* troop = line ? User().Troops().GetShownLevel(*line) : nullptr;
  if (!troop) return;
  details_->SetTemplate(*troop);
  // SetTemplate sets up the panel's upgrade control again for each troop, so hidden buttons have
  // to be hidden again after it.
  if (!showsButtons_) details_->ShowUpgradeButtons(false);
}

void TroopDetailDialog::ShowUpgradeButtons(bool show) {
  // Kept for the troops paged to later, which ShowTroop fills.
  showsButtons_ = show;
  details_->ShowUpgradeButtons(show);
}

REGISTER_COMPONENT(TroopDetailDialog);

}  // namespace vorn

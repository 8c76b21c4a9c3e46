/*
 * Announces the level a troop has reached, with its details and the stats that changed.
 * ShowForTroop() loads the dialog and fills it once; nothing here refreshes it afterwards.
 */
#include "screens/army/workshop/upgraded_troop_dialog.h"

#include "config/entities/levels.h"
#include "config/entities/names.h"
#include "config/game_data.h"
#include "engine/templates/settings.h"
#include "engine/widgets/text/label.h"
#include "foundation/text/lang.h"
#include "foundation/text/number_text.h"
#include "model/profile/player_env.h"
#include "model/profile/user_profile.h"
#include "records/config/entity.h"
#include "records/config/ui.h"
#include "screens/army/troops/page/troop_detail_panel.h"
#include "session/session.h"
#include "ui/stats/stat_list.h"

namespace vorn {

UpgradedTroopDialog* UpgradedTroopDialog::ShowForTroop(const config::TroopTemplate& reached) {
  auto* dialog =
      RootUI::LoadShowDialog<UpgradedTroopDialog>(&config::UIConfig::troopUpgradedDialog);
  // The widgets belong to the loaded dialog, so without one nothing can be filled and the caller
  // gets null.
  if (!dialog) return nullptr;
  dialog->headline_->SetText(Lang::Tran("upgrade-troopupgraded-lvl",
                                        {{"name", GetName(GetQueryEnv(User()), &reached)},
                                         {"level", AddCommasToNumber(reached.level)}},
                                        "[name] UPGRADED TO LEVEL [level]"));
  dialog->details_->SetTemplate(reached);
  // Each level is a template of its own, so the one to compare with is found along the same
  // upgrade path: for level 21 that is level 20. Unchanged stats are left out.
  dialog->stats_->PopulateUpgradeStats(
      GetTroopLevel(Data(), reached.troopUpgradePath(), reached.level - 1),
      StatList::Which::kChangesOnly);
  return dialog;
}

void UpgradedTroopDialog::Declare(Settings& settings) {
  BaseDialog::Declare(settings);
  settings.Require("headline", headline_);
  settings.Require("details", details_);
  settings.Require("stats", stats_);
}

REGISTER_COMPONENT(UpgradedTroopDialog);

}  // namespace vorn

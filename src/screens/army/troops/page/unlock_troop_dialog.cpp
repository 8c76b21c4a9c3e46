/*
 * Opens a dialog that names, pictures and describes a troop found by its id. Show looks the troop
 * up before it loads anything, then fills the widgets and hands the dialog to the caller.
 */
#include "screens/army/troops/page/unlock_troop_dialog.h"

#include "config/entities/names.h"
#include "config/game_data.h"
#include "engine/templates/settings.h"
#include "engine/widgets/text/label.h"
#include "foundation/text/lang.h"
#include "model/profile/player_env.h"
#include "model/profile/user_profile.h"
#include "records/config/entity.h"
#include "records/config/ui.h"
#include "screens/shared/portraits/portrait_panel_symbol.h"
#include "session/session.h"
#include "ui/dialogs/dialog_symbol.h"

namespace vorn {

UnlockTroopDialog* UnlockTroopDialog::Show(std::string_view troopId) {
  const config::TroopTemplate* troop = Data().GetTroopById(troopId);
  auto* dialog =
      troop ? RootUI::LoadShowDialog<UnlockTroopDialog>(&config::UIConfig::troopUnockDialogPrefab)
            : nullptr;
  // Null stands for an unknown id and also for a dialog that didn't load, so callers must be ready
  // for it either way.
  if (!dialog) return nullptr;
  const QueryEnv env = GetQueryEnv(User());
  // Without a frame the title is left out, and the rest is still filled.
  if (dialog->Frame()) {
    dialog->Frame()->SetTitle(
        Lang::Tran("troop-unlocked-title", {{"troop", GetName(env, troop)}}, "Unlocked [troop]!"));
  }
  dialog->troop_->SetTemplate(*troop);
  dialog->description_->SetText(GetDesc(env, troop, {}));
  return dialog;
}

void UnlockTroopDialog::Declare(Settings& settings) {
  BaseDialog::Declare(settings);
  settings.Require("troop", troop_);
  settings.Require("description", description_);
}

REGISTER_COMPONENT(UnlockTroopDialog);

}  // namespace vorn

/*
 * Lists the categories of power cores for either troops or buildings. Show opens the dialog and
 * fills it at once: the special category goes to a panel of its own, the remaining ones to the
 * grid, where each entry fills itself from its category. Tapping an entry is left to that entry.
 */
#include "screens/army/power_cores/selector/power_core_category_selector_dialog.h"

#include "engine/templates/settings.h"
#include "foundation/text/lang.h"
#include "model/army/power_cores/player_power_cores.h"
#include "model/army/power_cores/power_core_rules.h"
#include "model/profile/user_profile.h"
#include "records/config/ui.h"
#include "screens/army/power_cores/selector/power_core_category_item.h"
#include "session/session.h"
#include "ui/dialogs/dialog_symbol.h"
#include "ui/tables/qv_ui_grid.h"

namespace vorn {

PowerCoreCategorySelectorDialog* PowerCoreCategorySelectorDialog::Show(bool isTroop) {
  auto* dialog = RootUI::LoadShowDialog<PowerCoreCategorySelectorDialog>(
      &config::UIConfig::powerCoreCategoryDialog);
  // The dialog may fail to load, and the caller then gets null as well.
  if (dialog) dialog->Setup(isTroop);
  return dialog;
}

void PowerCoreCategorySelectorDialog::Declare(Settings& settings) {
  BaseDialog::Declare(settings);
  settings.Require("grid", grid_);
  settings.Require("heroPanel", heroPanel_);
}

void PowerCoreCategorySelectorDialog::Setup(bool isTroop) {
  DialogContext().content = isTroop ? POWER_CORE_TROOP_CONTEXT : POWER_CORE_BUILDING_CONTEXT;
  if (Frame()) {
    Frame()->SetTitle(Lang::Tran("powercorecategory-dialogtitle", "Select Power Core Category"));
  }
  const PlayerPowerCores& cores = User().PowerCores();
  // Buildings are never asked for a special category, so their dialog always hides the panel.
  const PowerCoreCategory* special = isTroop ? cores.GetSpecialPowerCoreCategory() : nullptr;
  heroPanel_->Object().SetActive(special != nullptr);
  // Without a special category the panel is hidden and must not be filled, since an entry reads
  // its category at once.
  if (special) heroPanel_->Populate(special);
  grid_->Populate(cores.GetNonSpecialPowerCoreCategoryKeys(isTroop),
                  &PowerCoreCategoryItem::Populate);
}

REGISTER_COMPONENT(PowerCoreCategorySelectorDialog);

}  // namespace vorn

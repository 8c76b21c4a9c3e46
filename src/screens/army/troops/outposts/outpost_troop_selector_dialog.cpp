/*
 * Loads a dialog, fills its grid with the troops that the given outpost can have, and passes the
 * chosen one to the caller's callback before it closes.
 */
#include "screens/army/troops/outposts/outpost_troop_selector_dialog.h"

#include "engine/templates/settings.h"
#include "model/army/troops/player_troops.h"
#include "records/config/entity.h"
#include "records/config/ui.h"
#include "screens/army/troops/selector/troop_selector_grid_item.h"
#include "session/session.h"
#include "ui/tables/generic_selector_grid.h"

namespace vorn {

OutpostTroopSelectorDialog* OutpostTroopSelectorDialog::Show(
    int32_t building, const OnTroopSelected& onTroopSelected) {
  auto* dialog = RootUI::LoadShowDialog<OutpostTroopSelectorDialog>(
      &config::UIConfig::outpostTroopSelectorDialog);
  // The callback is then never called, so a caller learns of the failure only from the null.
  if (!dialog) return nullptr;
  // Captures a copy of onTroopSelected, since the caller's reference may have ended long before a
  // cell is tapped.
  const auto choose = [dialog, onTroopSelected](const config::TroopTemplate* troop) {
    onTroopSelected(troop);
    dialog->Close();
  };
  dialog->grid_->Populate(
      User().Troops().GetTroopsAvailableForOutpost(building),
      [choose](TroopSelectorGridItem& cell, const config::TroopTemplate* troop) {
        cell.Setup(troop, {.ignoreResearch = true}, choose);
      });
  return dialog;
}

void OutpostTroopSelectorDialog::Declare(Settings& settings) {
  BaseDialog::Declare(settings);
  settings.Require("grid", grid_);
}

REGISTER_COMPONENT(OutpostTroopSelectorDialog);

}  // namespace vorn

/*
 * Shows the odds text of one crystal under a title from the caller. The text comes from the
 * chest's gachaOdds, so callers offer this dialog only for a chest where that isn't empty.
 */
#include "screens/army/crystals/crystal_details_dialog.h"

#include <utility>

#include "engine/templates/settings.h"
#include "engine/widgets/text/label.h"
#include "records/config/meta.h"
#include "records/config/ui.h"
#include "ui/dialogs/dialog_symbol.h"
#include "ui/labels/populate_util.h"

namespace vorn {

CrystalDetailsDialog* CrystalDetailsDialog::Show(const config::ClientChestTemplate& chest,
                                                 std::string title) {
  auto* dialog =
      RootUI::LoadShowDialog<CrystalDetailsDialog>(&config::UIConfig::crystalDetailsDialog);
  if (!dialog) return nullptr;
  // The frame may be missing; then the title is dropped and the odds are still filled in.
  if (DialogSymbol* frame = dialog->Frame()) frame->SetTitle(std::move(title));
  PopulateUtil::Tran(dialog->details_, chest.gachaOdds);
  return dialog;
}

void CrystalDetailsDialog::Declare(Settings& settings) {
  BaseDialog::Declare(settings);
  settings.Require("details", details_);
}

REGISTER_COMPONENT(CrystalDetailsDialog);

}  // namespace vorn

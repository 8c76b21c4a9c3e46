/*
 * Turns the session's requests for a message or a requirement into dialogs; the answer callback is
 * moved on to the requirement dialog.
 */
#include "ui/dialog_player_ui.h"

#include "ui/dialogs/basic_dialog.h"
#include "ui/requirements/requirement_dialog.h"

namespace vorn {

void DialogPlayerUi::ShowMessage(const std::string& message) {
  BasicDialog::Show(message);
}

void DialogPlayerUi::ShowRequirement(const RequirementDialogData& data,
                                     std::function<void(bool)> answer) {
  RequirementDialog::Show(data, std::move(answer));
}

}  // namespace vorn

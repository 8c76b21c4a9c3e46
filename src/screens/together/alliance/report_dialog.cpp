/*
 * Lets the player pick a reason for a report and sends the command that fits it. Show loads the
 * dialog and then stores the type, the id and the notification; the first frame fills the list by
 * the type, and submitting turns the chosen row back into a reason.
 */
#include "screens/together/alliance/report_dialog.h"

#include <utility>

#include "config/game_data.h"
#include "engine/templates/settings.h"
#include "foundation/text/lang.h"
#include "net/commands/players/lookup_commands.h"
#include "records/config/ui.h"
#include "session/session.h"
#include "ui/tables/ui_scrollable_popup_list.h"

namespace vorn {

bool ReportDialog::Supported() {
  return Data().UIConfig().reportOffenceDialog() != nullptr;
}

ReportDialog* ReportDialog::Show(ReportType type, std::string targetId,
                                 const commands::NotificationTO* srcNotification) {
  auto* dialog = RootUI::LoadShowDialog<ReportDialog>(&config::UIConfig::reportOffenceDialog);
  if (!dialog) return nullptr;
  dialog->type_ = type;
  dialog->targetId_ = std::move(targetId);
  if (srcNotification) dialog->srcNotification_ = *srcNotification;
  return dialog;
}

void ReportDialog::Declare(Settings& settings) {
  BaseDialog::Declare(settings);
  settings.Require("reasonList", reasonList_);
  settings.Action("SubmitClicked", this, &ReportDialog::SubmitClicked);
}

// Show sets type_ after the dialog is loaded, so the list can't be filled before this.
void ReportDialog::OnFirstFrame() {
  BaseDialog::OnFirstFrame();
  if (type_ == ReportType::Alliance) {
    reasonList_->SetItems({Lang::Tran("report-alliancename", "Offensive Alliance Name")});
  } else {
    reasonList_->SetItems({Lang::Tran("report-playerchat", "Offensive Chat"),
                           Lang::Tran("report-playername", "Offensive Player Name")});
  }
}

void ReportDialog::SubmitClicked() {
  const int32_t reason = reasonList_->SelectedIndex();
  // Without a chosen row nothing is sent, and the dialog stays open.
  if (reason < 0) return;
  if (type_ == ReportType::Alliance) {
    ReportOffenceCommand::ReportAllianceName(Online(), targetId_);
  } else {
    using commands::ReportReason;
    // The row number stands for the reason, in the order OnFirstFrame gave: 0 is the chat, 1 the
    // name. Whoever reorders one must reorder the other.
    ReportOffenceCommand::ReportPlayer(
        Online(), targetId_,
        reason == 0 ? ReportReason::OffensiveChat : ReportReason::OffensivePlayerName,
        srcNotification_.get());
  }
  Close();
}

REGISTER_COMPONENT(ReportDialog);

}  // namespace vorn

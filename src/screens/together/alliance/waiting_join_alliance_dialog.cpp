#include "screens/together/alliance/waiting_join_alliance_dialog.h"

#include "engine/templates/settings.h"
#include "engine/widgets/text/label.h"
#include "foundation/text/lang.h"
#include "foundation/text/markup.h"
#include "model/alliance/alliance.h"
#include "model/profile/user_profile.h"
#include "net/commands/alliance/joining_commands.h"
#include "records/config/ui.h"
#include "screens/together/alliance/alliance_menu.h"
#include "screens/together/alliance/join_alliance_dialog.h"
#include "session/session.h"

namespace vorn {

WaitingJoinAllianceDialog* WaitingJoinAllianceDialog::Show() {
  return RootUI::LoadShowDialog<WaitingJoinAllianceDialog>(
      &config::UIConfig::waitingJoinAllianceDialog);
}

void WaitingJoinAllianceDialog::Declare(Settings& settings) {
  BaseDialog::Declare(settings);
  settings.Require("headline", headline_);
  settings.Require("descr", descr_);
  settings.Require("findOtherAlliance", findOtherAlliance_);
  settings.Require("notValid", notValid_);
  settings.Action("CancelWaitingClicked", this, &WaitingJoinAllianceDialog::CancelWaitingClicked);
  settings.Action("FindOtherAlliances", this, &WaitingJoinAllianceDialog::FindOtherAlliances);
}

void WaitingJoinAllianceDialog::OnFirstFrame() {
  BaseDialog::OnFirstFrame();
  const bool unlocked = AreAlliancesUnlocked(Online().Context());
  findOtherAlliance_->SetActive(unlocked);
  notValid_->SetActive(!unlocked);
  if (!unlocked) {
    headline_->SetText(Lang::Tran("alliance-locked-headline"));
    descr_->SetText(
        Lang::Tran("alliance-locked-dialog", "Alliance unlock at headquarters level 4"));
    return;
  }
  if (!IsWaitingForAlliance()) return FindOtherAlliances();
  headline_->SetText(Lang::Tran("waiting-for-approval-headline", "Waiting"));
  descr_->SetText(Lang::Tran("waiting-for-approval",
                             {{"ALLIANCENAME", AsQuoted(User().membershipRequest->allianceName)}},
                             "Waiting For [ALLIANCENAME] To Approve Request"));
}

// What the answer was, a notice tells once this is closed.
void WaitingJoinAllianceDialog::OnFrame() {
  BaseDialog::OnFrame();
  if (findOtherAlliance_->IsActive() && !IsWaitingForAlliance()) Close();
}

void WaitingJoinAllianceDialog::CancelWaitingClicked() {
  if (IsWaitingForAlliance()) {
    CancelAllianceJoinCommand::Enqueue(Online(), User().membershipRequest->allianceId);
    User().membershipRequest = nullptr;
  }
  FindOtherAlliances();
}

void WaitingJoinAllianceDialog::FindOtherAlliances() {
  if (IsClosed()) return;
  Close();
  JoinAllianceDialog::Show();
}

REGISTER_COMPONENT(WaitingJoinAllianceDialog);

}  // namespace vorn

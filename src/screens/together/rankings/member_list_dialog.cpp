/*
 * Drives a dialog that is in one of three states: waiting for the members, unable to get them, or
 * showing them. ShowMembersOf sets the waiting state and starts the loader, whose loaded and
 * failed signals end it. The static Show loads the dialog, puts the alliance's name in its title
 * and sets off that sequence.
 */
#include "screens/together/rankings/member_list_dialog.h"

#include "config/game_data.h"
#include "engine/templates/settings.h"
#include "model/alliance/alliance.h"
#include "records/config/ui.h"
#include "screens/together/rankings/member_leaderboard_loader.h"
#include "ui/dialogs/dialog_symbol.h"

namespace vorn {

void MemberListDialog::Declare(Settings& settings) {
  BaseDialog::Declare(settings);
  settings.Require("members", members_);
  settings.Require("loadingMembersList", loadingMembersList_);
  settings.Require("offlineMembersList", offlineMembersList_);
}

void MemberListDialog::OnCreated() {
  BaseDialog::OnCreated();
  Listen(members_->loaded, [this] { loadingMembersList_->SetActive(false); });
  Listen(members_->failed, [this] {
    loadingMembersList_->SetActive(false);
    offlineMembersList_->SetActive(true);
  });
}

void MemberListDialog::ShowMembersOf(Alliance& alliance) {
  // Both notices are set before the loader starts, so a loader that answers at once can't have its
  // result overwritten, and a second call clears an earlier failure.
  loadingMembersList_->SetActive(true);
  offlineMembersList_->SetActive(false);
  members_->ShowMembersOf(alliance);
}

AllianceProfileLeaderboardDialog* AllianceProfileLeaderboardDialog::Show(Alliance& alliance) {
  auto* dialog = RootUI::LoadShowDialog<AllianceProfileLeaderboardDialog>(
      &config::UIConfig::allianceLeaderboardDialog);
  if (!dialog) return nullptr;
  if (DialogSymbol* frame = dialog->Frame()) frame->SetTitle(alliance.Name());
  dialog->ShowMembersOf(alliance);
  return dialog;
}

REGISTER_COMPONENT(AllianceProfileLeaderboardDialog);

}  // namespace vorn

/*
 * Shows a role's summary above a list of candidates and hands the tapped one to the caller's
 * function. Show loads the dialog and fills both parts at once; if nothing could be loaded it
 * gives null, and onChosen isn't called.
 */
#include "screens/together/alliance/role_member_select_dialog.h"

#include <utility>

#include "engine/templates/settings.h"
#include "foundation/text/lang.h"
#include "model/alliance/alliance_member.h"
#include "model/profile/player_name.h"
#include "records/config/ui.h"
#include "screens/together/alliance/role_summary.h"
#include "screens/together/rankings/member_leaderboard_loader.h"
#include "ui/dialogs/basic_dialog.h"

namespace vorn {

RoleMemberSelectDialog* RoleMemberSelectDialog::Show(
    const config::AllianceRole& role, const std::vector<AllianceMember*>& candidates,
    std::function<void(AllianceMember&)> onChosen) {
  auto* dialog =
      RootUI::LoadShowDialog<RoleMemberSelectDialog>(&config::UIConfig::roleMemberSelectList);
  if (!dialog) return nullptr;
  // The alliance comes from the first candidate; front() of an empty list would be undefined
  // behaviour.
  dialog->summary_->Show(*candidates.front()->alliance, role);
  const auto choose = [dialog, onChosen = std::move(onChosen)](AllianceMember& member) {
    dialog->Close();
    // The list may be older than the tap. A member who has left meanwhile gets an explanation, and
    // onChosen never sees him.
    member.WasRemoved() ? ExplainThatMemberLeft(member) : onChosen(member);
  };
  dialog->members_->ShowChoice(candidates, choose, &role);
  return dialog;
}

void RoleMemberSelectDialog::Declare(Settings& settings) {
  BaseDialog::Declare(settings);
  settings.Require("summary", summary_);
  settings.Require("members", members_);
}

REGISTER_COMPONENT(RoleMemberSelectDialog);

void ExplainThatMemberLeft(const AllianceMember& member) {
  BasicDialog::Explain(Lang::Tran("alliance-changerole-notallowed-title", "Role Change"),
                       Lang::Tran("alliance-changerole-notallowed-healine", "Sorry!"),
                       Lang::Tran("alliance-changerole-left", {{"name", ShownName(member.name)}},
                                  "[name] has left the alliance."));
}

}  // namespace vorn

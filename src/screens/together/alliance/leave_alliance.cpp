/*
 * Takes the player out of his alliance, with a question first or without one. LeaveAlliance loads
 * the possible successors and then goes one of three ways: it leaves directly, has a successor
 * chosen, or says that he can't go now. The leaving itself is done by LeaveAndTell, called from
 * the routine or from the callback of the choice. The routine returns no result, so a caller who
 * needs one looks at the membership afterwards.
 */
#include "screens/together/alliance/leave_alliance.h"

#include <string>
#include <utility>
#include <vector>

#include "config/game_data.h"
#include "foundation/text/lang.h"
#include "model/alliance/alliance.h"
#include "model/alliance/alliance_roles.h"
#include "model/profile/user_profile.h"
#include "net/commands/alliance/membership_commands.h"
#include "screens/together/alliance/notices/membership_notices.h"
#include "screens/together/alliance/role_member_select_dialog.h"
#include "session/session.h"
#include "ui/dialogs/basic_dialog.h"

namespace vorn {
namespace {

// Null unless the list can be shown.
RoleMemberSelectDialog* AskForSuccessor(const std::vector<AllianceMember*>& candidates) {
  const config::AllianceRole* king = GetCreatorRole(Data());
  // Without a king's role in the config there is nothing to offer; null sends LeaveAlliance on to
  // its failure message.
  if (!king) return nullptr;
  return RoleMemberSelectDialog::Show(
      *king, candidates, [](const AllianceMember& successor) { LeaveAndTell(successor.clide); });
}

}  // namespace

FrameRoutine LeaveAlliance() {
  co_await LeaveAllianceCommand::LoadSuccessors(Online());
  // Read after the wait, because he may have been thrown out in the meantime.
  const AllianceMember* own = User().AllianceMembership();
  if (!own) co_return;
  const AllianceMembers& members = own->alliance->Members();
  const std::vector<AllianceMember*> candidates = members.GetSuccessorCandidates(*own);
  // No candidates can mean that nobody is there to follow him, or that the members haven't been
  // loaded. For a king the loaded list decides: alone in it, he has no candidates and this is
  // true, so he leaves at once; without the list it is false, and he reads the failure message.
  // For others it is true either way.
  const bool knowsThem = !own->IsKing() || members.Loaded();
  if (candidates.empty() && knowsThem) {
    LeaveAndTell();
    co_return;
  }

  if (knowsThem) {
    // The list opens once this message is closed. If there is no dialog to wait for, the loop ends
    // at once.
    const Handle<BasicDialog> message =
        BasicDialog::Show({.body = Lang::Tran("alliance-kingleave-desc"),
                           .title = Lang::Tran("alliance-kingleave-title", "Abdicate Crown"),
                           .headline = Lang::Tran("alliance-kingleave-headline", "Are you sure?"),
                           .type = BasicDialog::DialogType::OneButton});
    while (message && !message->IsClosed()) co_await NextFrame();
    // The routine waits until the choice is closed, so that whoever awaits it goes on afterwards
    // and not while the list is still open.
    if (const Handle<RoleMemberSelectDialog> choice = AskForSuccessor(candidates)) {
      while (choice && !choice->IsClosed()) co_await NextFrame();
      co_return;
    }
  }
  // Reached by a king whose members haven't been loaded, and when the list of candidates can't be
  // shown.
  BasicDialog::Show(
      Lang::Tran("alliance-kingleave-fail", "You can not vacate your role at this time"));
}

void AskToLeaveAlliance() {
  const Alliance* alliance = User().GetAlliance();
  if (!alliance) return;
  const auto leave = [alliance] {
    if (User().GetAlliance() != alliance) return;  // he was thrown out, and may be in another
    RootUI::Instance().CloseAllDialogs();
    Online().routines.Start(LeaveAlliance());
  };
  const std::vector<Replacement> name = {{"alliance", alliance->Name()}};
  std::string question =
      alliance->GetMemberCount() > 1
          ? Lang::Tran("leavealliance-confirm", name, "Do you really want to leave [alliance]?") +
                " " + Lang::Tran("leavealliance-costs")
          : Lang::Tran("leavealliance-confirm-last", name);  // it ends with him
  BasicDialog::Show({.body = std::move(question),
                     .title = Lang::Tran("leavealliance-confirm-title", "Leave Alliance"),
                     .type = BasicDialog::DialogType::Even,
                     .buttons = {{Lang::Tran("leavealliance-confirm-yes", "Yes"), leave},
                                 {Lang::Tran("leavealliance-confirm-no", "No")}}});
}

}  // namespace vorn

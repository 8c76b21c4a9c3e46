/*
 * Carries out changes of alliance roles in steps: check the permission, choose a member, ask for
 * confirmation, check again, send the command and explain a refusal. ChooseRoleHolder leads
 * through the selection dialog to GiveRole, while AskToTakeRole goes straight to the question. The
 * alliance can change while a dialog is open or a command is under way, so the state is read anew
 * after each question. The sending is done by coroutines that are started on the session's
 * routines and wait for the answer there.
 */
#include "screens/together/alliance/role_changes.h"

#include <functional>
#include <string>
#include <utility>
#include <vector>

#include "config/entities/same_record.h"
#include "foundation/text/lang.h"
#include "model/alliance/alliance.h"
#include "model/alliance/alliance_roles.h"
#include "model/profile/player_name.h"
#include "model/profile/user_profile.h"
#include "net/client/refusal.h"
#include "net/commands/alliance/membership_commands.h"
#include "records/config/meta.h"
#include "screens/together/alliance/role_member_select_dialog.h"
#include "session/session.h"
#include "ui/dialogs/basic_dialog.h"

namespace vorn {
namespace {

// In the player's own alliance.
bool HasRole(const AllianceMember& member, const config::AllianceRole* role) {
  // False as well for one who has left or is in another alliance, so callers can use it as the one
  // test after a wait.
  return User().GetAlliance() == member.alliance && !member.WasRemoved() &&
         SameRecord(member.Role(), role);
}

void ExplainNoPermission(const config::AllianceRole& role) {
  BasicDialog::Explain(
      Lang::Tran("role-change-no-permission-title", "Role Change"),
      Lang::Tran("role-change-no-permission-headline", "You do not have permission!"),
      Lang::Tran("role-change-denied-" + role.id, "You must be promoted before you can do this"));
}

void ExplainNotAllowed() {
  BasicDialog::Explain(
      Lang::Tran("alliance-changerole-notallowed-title", "Role Change"),
      Lang::Tran("alliance-changerole-notallowed-healine", "Sorry!"),
      Lang::Tran("alliance-changerole-notallowed", "You are not allowed to make this change."));
}

void ExplainThatSomebodyWasQuicker() {
  BasicDialog::Explain(
      Lang::Tran("alliance-changerole-fail-title", "Role Change"),
      Lang::Tran("alliance-changerole-fail-headline", "Sorry!"),
      Lang::Tran("alliance-changerole-fail",
                 "There was an error changing player role. Perhaps another alliance member "
                 "already promoted or demoted this member."));
}

// Gives whether there was one.
bool ExplainRefusal(const VornServiceResult& result) {
  using Status = commands::RespChangeRole::ChangeRoleStatus;
  const VornServiceResp* resp = result.Response();
  // A missing response counts as no refusal: nothing is explained, and Replace doesn't give the
  // role back.
  if (!resp || !WasRefused(*resp)) return false;
  // A refused abdication and the status NotAllowed mean that the player may not do this. Any other
  // refusal is put down to a change by somebody else.
  const bool isAllowed =
      !resp->abdicate && !(resp->changeRole && resp->changeRole->status == Status::NotAllowed);
  isAllowed ? ExplainThatSomebodyWasQuicker() : ExplainNotAllowed();
  return true;
}

FrameRoutine ChangeRole(AllianceMember& member, const config::AllianceRole* role) {
  const VornServiceResult result =
      ChangeAllianceRoleCommand::CreateAndEnqueue(Online(), member, role);
  co_await result.Wait();
  ExplainRefusal(result);
}

// The seat must be free before another can have it. If he can't, nobody loses it for that.
FrameRoutine Replace(AllianceMember& current, AllianceMember& next,
                     const config::AllianceRole& role) {
  // Both commands are queued in this order without a wait between them. The result of the first
  // isn't looked at; only that of the second decides what follows.
  ChangeAllianceRoleCommand::CreateAndEnqueue(Online(), current, GetDefaultRole(Data()));
  const VornServiceResult result =
      ChangeAllianceRoleCommand::CreateAndEnqueue(Online(), next, &role);
  co_await result.Wait();
  // After a refusal the old holder gets his role back, but only if he still has the default one.
  // If he has left, or been given another role during the wait, he is left alone. As current and
  // role are used here again, both must outlive the wait.
  if (ExplainRefusal(result) && HasRole(current, GetDefaultRole(Data()))) {
    ChangeAllianceRoleCommand::CreateAndEnqueue(Online(), current, &role);
  }
}

FrameRoutine Abdicate(AllianceMember& newKing, AllianceMember& oldKing) {
  const VornServiceResult result =
      AbdicateAllianceRoleCommand::CreateAndEnqueue(Online(), newKing, oldKing);
  co_await result.Wait();
  ExplainRefusal(result);
}

void Confirm(std::string question, std::function<void()> onConfirmed) {
  BasicDialog::Show({.body = std::move(question),
                     .title = Lang::Tran("alliance-changerole-notallowed-title", "Role Change"),
                     .type = BasicDialog::DialogType::TwoButtons,
                     .buttons = {{Lang::Tran("confirm", "Confirm"), std::move(onConfirmed)},
                                 {Lang::Tran("cancel", "Cancel")}}});
}

std::string AskWhetherToGive(const AllianceMember& next, const config::AllianceRole& role,
                             const AllianceMember* current) {
  const std::string newName = ShownName(next.name);
  // The role is named in the form that fits the new holder, not the old one.
  const std::string roleName = GetLocalisedRoleSingular(Data(), &role, next.IsFemale());
  if (!current) {
    return Lang::Tran("confirm-set-role", {{"name", newName}, {"role", roleName}},
                      "Are you sure you want to give [name] the position of [role]?");
  }
  // The king is tested before the ordinary replacement, in the same order as in GiveRole, so that
  // the question fits the command.
  if (current->IsKing()) {
    return Lang::Tran("confirm-abdicate", {{"new", newName}, {"role", roleName}},
                      "[new] will be [role], and you an ordinary member. Are you sure?");
  }
  return Lang::Tran("confirm-replace-role",
                    {{"old", ShownName(current->name)}, {"new", newName}, {"role", roleName}},
                    "Are you sure you want to replace [old] with [new] in the position of [role]?");
}

void GiveRole(AllianceMember& next, const config::AllianceRole& role, AllianceMember* current) {
  const config::AllianceRole* previous = next.Role();
  // The selection may offer somebody who has the role already; choosing him ends here without a
  // question.
  if (SameRecord(previous, &role)) return;
  // The lambda refers to the role's record, not to the parameter, and is copied into the one
  // below. It may thus run long after GiveRole has returned, as long as the record and the member
  // exist.
  const auto holder = [&role, current] {  // null once somebody else has taken the role from him
    return current && HasRole(*current, &role) ? current : nullptr;
  };
  Confirm(AskWhetherToGive(next, role, holder()), [&next, &role, previous, holder] {
    if (next.WasRemoved()) return ExplainThatMemberLeft(next);
    // The question was about a member with his previous role. If that has changed in the meantime,
    // nothing is sent.
    if (!HasRole(next, previous)) return ExplainThatSomebodyWasQuicker();
    // Asked a second time, since the holder may have lost the role while the question was open.
    // Example: the question was whether to replace him, he is demoted meanwhile, holder() gives
    // null, and a plain ChangeRole is enough.
    AllianceMember* giving = holder();
    FrameRoutine change = !giving            ? ChangeRole(next, &role)
                          : giving->IsKing() ? Abdicate(next, *giving)
                                             : Replace(*giving, next, role);
    Online().routines.Start(std::move(change));
  });
}

}  // namespace

void ChooseRoleHolder(const config::AllianceRole& role, AllianceMember* current) {
  const AllianceMember* own = User().AllianceMembership();
  if (!own) return;
  // Two permissions are needed: here the one for the role itself, and in the loop below the one
  // for each member.
  if (!own->CanKickOrChangeRole(&role)) return ExplainNoPermission(role);
  std::vector<AllianceMember*> candidates;
  for (AllianceMember* member : own->alliance->Members().All()) {
    // The user himself is left out, as are members he has no power over.
    if (member != own && own->CanKickOrChangeRole(*member)) candidates.push_back(member);
  }
  // RoleMemberSelectDialog reads the alliance from the first candidate, so it must not be shown
  // with an empty list.
  if (candidates.empty()) {
    BasicDialog::Explain(Lang::Tran("alliance-nomembers-title", "Your Kingdom"),
                         Lang::Tran("alliance-nomembers-headline", "Alliance empty!"),
                         Lang::Tran("alliance-nomembers", "There are no Kingdom Members"));
    return;
  }
  // The role and the holder are kept by address until a member is tapped, so neither may be a
  // temporary.
  RoleMemberSelectDialog::Show(
      role, candidates, [&role, current](AllianceMember& next) { GiveRole(next, role, current); });
}

void AskToTakeRole(AllianceMember& holder) {
  const config::AllianceRole* role = holder.Role();
  const AllianceMember* own = User().AllianceMembership();
  if (!own || !role) return;
  // Anybody may give up his own role; the permission is needed for somebody else's.
  if (&holder != own && !own->CanKickOrChangeRole(role)) return ExplainNoPermission(*role);
  Confirm(Lang::Tran("confirm-demote",
                     {{"name", ShownName(holder.name)},
                      {"role", GetLocalisedRoleSingular(Data(), role, holder.IsFemale())}},
                     "Are you sure you want to demote [name] from the position of [role]?"),
          [&holder, role] {
            if (!HasRole(holder, role)) return;  // somebody else has taken it
            // Taking a role away means giving the default one, by the same command and with the
            // same explanation if it is refused.
            Online().routines.Start(ChangeRole(holder, GetDefaultRole(Data())));
          });
}

}  // namespace vorn

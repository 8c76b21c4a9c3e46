/*
 * Decides what a tap on a member leads to: the question of a visit, or a choice between visit and
 * kick if the player's role permits it. A kick goes from that choice through a message entry to a
 * routine that sends the command and waits for the answer. The right to kick is checked before the
 * choice and again on sending, since roles may change while the dialogs are open. The member's
 * `kicked` flag is set before the command goes out and taken back on a refusal.
 */
#include "screens/together/alliance/kick_member.h"

#include <string>

#include "config/game_data.h"
#include "engine/widgets/controls/text_input.h"
#include "foundation/text/lang.h"
#include "model/alliance/alliance.h"
#include "model/profile/player_name.h"
#include "net/client/refusal.h"
#include "net/commands/alliance/membership_commands.h"
#include "screens/home/visit_hud.h"
#include "screens/home/visit_question.h"
#include "session/session.h"
#include "ui/dialogs/basic_dialog.h"
#include "ui/dialogs/message_entry_dialog.h"

namespace vorn {
namespace {

// False without an alliance, without a membership of his own in it, and for a member who has been
// removed already.
bool CanKick(const AllianceMember& member) {
  const Alliance* alliance = User().GetAlliance();
  const AllianceMember* own = alliance ? alliance->FindPlayerMembership() : nullptr;
  return own && !member.WasRemoved() && own->CanKickOrChangeRole(member);
}

void ExplainRefusal(const AllianceMember& member) {
  BasicDialog::Show(Lang::Tran("alliance-kick-refused", {{"playerName", ShownName(member.name)}},
                               "You may not kick [playerName]: one of you has another role now."));
}

FrameRoutine Kick(AllianceMember& member, std::string comment) {
  const VornServiceResult result =
      KickAllianceMemberCommand::CreateAndEnqueue(Online(), member, comment);
  co_await result.Wait();
  const VornServiceResp* resp = result.Response();
  // A missing answer isn't a refusal: the flag then stays set and nothing is said.
  if (!resp || !WasRefused(*resp)) co_return;
  member.kicked = false;
  member.changed.Raise(member);  // for the list in which he was chosen
  ExplainRefusal(member);
}

void KickWithConfirmation(AllianceMember& member) {
  auto* dialog = MessageEntryDialog::Show(
      {.title = Lang::Tran("kick-player", "Kick Player"),
       .desc = Lang::Tran("alliance-kick-confirm", {{"playerName", ShownName(member.name)}},
                          "Kick [playerName]"),
       .callToAction = Lang::Tran("alliance-kick-cta", "Kick"),
       .standsOut = false,
       .finished = [&member](MessageEntryDialog& entry) {
         if (!entry.Submitted() || member.WasRemoved()) return;
         // He may have lost the right while he was writing. Then nothing is sent, and the flag is
         // left alone.
         if (!CanKick(member)) return ExplainRefusal(member);
         // Set before the answer is known; Kick clears it again if the server refuses.
         member.kicked = true;
         Online().routines.Start(Kick(member, entry.Input().Text()));
       }});
  if (!dialog) return;
  dialog->minLength = 0;
  dialog->Input().SetLimit(Data().Globals().maxKickMemberCommentLength);
}

}  // namespace

void AskToVisitOrKick(AllianceMember& member) {
  if (!CanKick(member)) return AskPlayerVisit(member.name, member.clide);
  // The visit keeps a copy of the clide and no longer needs the member. The kick works on the
  // member itself, which therefore has to outlive both dialogs and the routine.
  BasicDialog::Show(
      Lang::Tran("visit-or-kick-player", {{"playerName", ShownName(member.name)}},
                 "Visit or Kick Player"),
      {{Lang::Tran("visit-player", "Visit Player"),
        [clide = member.clide] { StartVisitRoutine(clide, {}, /*canHaveUpgradingState=*/true); }},
       {Lang::Tran("kick-player", "Kick Player"), [&member] { KickWithConfirmation(member); }},
       {Lang::Tran("cancel", "Cancel")}});
}

}  // namespace vorn

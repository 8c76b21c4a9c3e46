/*
 * Shows a request to join the alliance as a cell in the chat, and lets members with the permission
 * approve or decline it. Set binds the cell to a notification, and UpdateButtons derives the
 * buttons from its status, its userResponded flag and the user's role. Both answers take the same
 * way: check the permission, open a dialog, then pass TakeAnswer before the command is sent. The
 * flag lives in the shared notification and not in the cell, so it holds when the cell is gone or
 * shows something else.
 */
#include "screens/together/chat/chat_alliance_request_item.h"

#include <utility>

#include "config/game_data.h"
#include "engine/scene/scene_object_utils.h"
#include "engine/templates/settings.h"
#include "engine/widgets/controls/text_input.h"
#include "engine/widgets/text/label.h"
#include "foundation/text/lang.h"
#include "model/alliance/alliance.h"
#include "model/alliance/alliance_roles.h"
#include "model/profile/player_name.h"
#include "net/commands/alliance/joining_commands.h"
#include "screens/home/visit_hud.h"
#include "screens/player/emblems/emblem_symbol.h"
#include "screens/together/chat/chat_message_context_overlay.h"
#include "session/session.h"
#include "ui/buttons/button_symbol.h"
#include "ui/dialogs/basic_dialog.h"
#include "ui/dialogs/message_entry_dialog.h"

namespace vorn {
namespace {

using Request = std::shared_ptr<AllianceMembershipNotification>;

const AllianceMember* OwnMember() {
  const Alliance* alliance = User().GetAlliance();
  return alliance ? alliance->FindPlayerMembership() : nullptr;
}

const config::AllianceRole* OwnRole() {
  const AllianceMember* own = OwnMember();
  if (!own) return nullptr;
  // A member without a role counts as one with the default role, so null means that the user is no
  // member at all.
  return own->Role() ? own->Role() : GetDefaultRole(Data());
}

bool HasPermission() {
  const config::AllianceRole* role = OwnRole();
  return role && role->approveJoiner;
}

void ShowNotAllowed() {
  // Outside an alliance there is no role to name in the text, so nothing is shown.
  if (!OwnMember()) return;
  BasicDialog::Explain(Lang::Tran("alliance-approve-nopermission-title", "Kingdom Approval"),
                       Lang::Tran("alliance-approve-nopermission-headline", "Sorry!"),
                       Lang::Tran("alliance-approve-nopermission",
                                  {{"role", GetLocalisedRolePlural(Data(), OwnRole())}},
                                  "[role] can not respond to join requests."));
}

// Gives whether the player may answer it now: he may have lost his role while he was asked whether
// he means it, and somebody else may have been quicker.
bool TakeAnswer(AllianceMembershipNotification& request) {
  // A request that has been superseded is dropped without a message.
  if (request.supersededBy) return false;
  // Tests and sets the flag in one step. The first call finds false, sets true and gives true; a
  // second one, from another dialog on the same request, finds true and gives false, so the
  // command isn't sent twice.
  if (HasPermission()) return !std::exchange(request.userResponded, true);
  // The flag stays untouched here, so the player can still answer if he gets the permission back.
  ShowNotAllowed();
  return false;
}

}  // namespace

// The notification must have a membership; it is dereferenced here and in the handlers without a
// test.
void ChatAllianceRequestItem::Set(Request notification) {
  notification_ = std::move(notification);
  const model::AllianceMembershipRequestTO& change = *notification_->Membership();
  nameLabel_->SetText(Lang::Tran("chat-alliance-request-header", "Incoming Transmission"));
  label_->SetMarkup(notification_->CanUseBbCode());
  label_->SetText(notification_->GetBasicText());
  timeLbl_->SetText(notification_->GetTimeAgo());
  // Without a flag the avatar id is left empty, and the player's id is passed in either case.
  portrait_->SetPersonalAvatar(change.playerFlag ? change.playerFlag->avatar_id : "", change.clide);
  UpdateButtons();
}

void ChatAllianceRequestItem::UpdateButtons() {
  const bool isOpen = notification_->Membership()->status == MembershipStatus::Requested;
  // Objects that belong to an open request vanish once its status is anything but Requested.
  SceneObjectUtils::SetAllActive(isOpen, whileOpen_);
  for (ButtonSymbol* button : {approveButton_.Get(), declineButton_.Get()}) {
    // An answer that was given outranks the permission, so the buttons stay off even for those who
    // may answer.
    if (notification_->userResponded) {
      button->Disable();
    } else if (HasPermission()) {
      button->Enable();
    } else {
      // The button looks disabled but is still meant to take clicks: the handlers then call
      // ShowNotAllowed, which tells the player why.
      button->EnableUsingDisabledState();
    }
  }
}

// ---- Answering. The cell may show something else by then ----

void ChatAllianceRequestItem::ApproveClicked() {
  if (!HasPermission()) return ShowNotAllowed();
  // The closure holds the request itself, not the cell's notification_, which may have been
  // replaced by the time of the confirmation. The handle to the cell is tested before use, as the
  // cell may be gone.
  const auto approve = [item = Handle(this), request = notification_] {
    if (!TakeAnswer(*request)) return;
    // The buttons are worked out from whatever the cell shows now, so this is right even if it has
    // moved on to another request.
    if (item) item->UpdateButtons();
    ApproveMembershipCommand::Approve(Online(), request->Membership()->clide);
  };
  const std::string name = ShownName(notification_->Membership()->playerName);
  BasicDialog::Show({.body = Lang::Tran("alliance-approve-confirm", {{"playerName", name}}),
                     .title = Lang::Tran("alliance-approve-confirm-title", "Confirm Approval"),
                     .headline = Lang::Tran("alliance-approve-confirm-headline",
                                            "Confirm Kingdom member approval"),
                     .type = BasicDialog::DialogType::TwoButtons,
                     .buttons = {{Lang::Tran("alliance-approve", "Approve"), approve},
                                 {Lang::Tran("cancel", "Cancel")}}});
}

void ChatAllianceRequestItem::DeclineClicked() {
  if (!HasPermission()) return ShowNotAllowed();
  const auto decline = [item = Handle(this), request = notification_](MessageEntryDialog& entry) {
    // The order matters: a dialog that ends without being submitted must not reach TakeAnswer, or
    // the request would be marked as answered with nothing sent.
    if (!entry.Submitted() || !TakeAnswer(*request)) return;
    if (item) item->UpdateButtons();
    ApproveMembershipCommand::Decline(Online(), request->Membership()->clide, entry.Input().Text());
  };
  auto* dialog =
      MessageEntryDialog::Show({.title = Lang::Tran("alliance-decline-msg", "Decline join request"),
                                .desc = Lang::Tran("alliance-decline-msg-desc", ""),
                                .callToAction = Lang::Tran("alliance-decline", "Decline"),
                                .finished = decline});
  if (!dialog) return;
  // A comment is optional, so an empty one may be submitted.
  dialog->minLength = 0;
  dialog->Input().SetLimit(Data().Globals().maxApproveMembershipCommentLength);
}

void ChatAllianceRequestItem::VisitClicked() {
  StartVisitRoutine(notification_->Membership()->clide, {}, /*canHaveUpgradingState=*/true);
}

void ChatAllianceRequestItem::LineClicked() {
  const std::string& clide = notification_->Membership()->clide;
  // There is no menu for a sender without an id, nor for the user himself.
  if (clide.empty() || clide == User().clide) return;
  ChatMessageContextOverlay::Show(contextOverlayPrefab_, *this, clide, notification_);
}

void ChatAllianceRequestItem::Declare(Settings& settings) {
  Component::Declare(settings);
  settings.Require("portrait", portrait_);
  settings.Require("nameLabel", nameLabel_);
  settings.Require("timeLbl", timeLbl_);
  settings.Require("label", label_);
  settings.Add("whileOpen", whileOpen_);
  settings.Require("approveButton", approveButton_);
  settings.Require("declineButton", declineButton_);
  settings.Require("contextOverlayPrefab", contextOverlayPrefab_);
  settings.Action("ApproveClicked", this, &ChatAllianceRequestItem::ApproveClicked);
  settings.Action("DeclineClicked", this, &ChatAllianceRequestItem::DeclineClicked);
  settings.Action("VisitClicked", this, &ChatAllianceRequestItem::VisitClicked);
  settings.Action("LineClicked", this, &ChatAllianceRequestItem::LineClicked);
}

REGISTER_COMPONENT(ChatAllianceRequestItem);

}  // namespace vorn

/*
 * Shows which alliances have yet to answer the player's requests, and lets him page through them,
 * cancel one or look for another. The user's requests are the source: OnFrame compares them with
 * the list shown last and rebuilds the pages when they differ. shown_ holds an id rather than an
 * index, so the page survives changes of the list. With no request left the dialog closes, or
 * moves on to the search for an alliance.
 */
#include "screens/together/alliance/waiting_join_alliance_dialog.h"

#include <algorithm>

#include "engine/templates/settings.h"
#include "engine/widgets/text/label.h"
#include "engine/widgets/touch/touch_router.h"
#include "foundation/collections/lists.h"
#include "foundation/text/lang.h"
#include "foundation/text/markup.h"
#include "model/alliance/alliance.h"
#include "model/profile/user_profile.h"
#include "net/commands/alliance/joining_commands.h"
#include "records/config/ui.h"
#include "screens/together/alliance/alliance_menu.h"
#include "screens/together/alliance/join_alliance_dialog.h"
#include "session/session.h"
#include "ui/tabs/panel_selector.h"

namespace vorn {
namespace {

// By their ids, the latest first.
std::vector<std::string> AlliancesToAnswer() {
  // This comes first because the current request is dereferenced below.
  if (!IsWaitingForAlliance()) return {};
  std::vector<std::string> alliances;
  for (const auto& request : User().earlierMembershipRequests) {
    alliances.push_back(request.allianceId);
  }
  alliances.push_back(User().membershipRequest->allianceId);
  // The earlier requests come first and the current one last, so the list is turned round: earlier
  // A and B with current C give C, B, A.
  std::ranges::reverse(alliances);
  return alliances;
}

const std::string& NameOfAlliance(const std::string& id) {
  const auto* earlier = Find(User().earlierMembershipRequests,
                             [&](const auto& request) { return request.allianceId == id; });
  // An id that isn't among the earlier ones is taken to be the current request's, so call this
  // only with an id from AlliancesToAnswer. The reference points into the user's own requests and
  // is good only while they stay.
  return (earlier ? earlier : User().membershipRequest.get())->allianceName;
}

}  // namespace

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
  settings.Require("pager", pager_);
  settings.Require("position", position_);
  settings.Action("CancelWaitingClicked", this, &WaitingJoinAllianceDialog::CancelWaitingClicked);
  settings.Action("FindOtherAlliances", this, &WaitingJoinAllianceDialog::FindOtherAlliances);
}

void WaitingJoinAllianceDialog::OnFirstFrame() {
  BaseDialog::OnFirstFrame();
  const bool unlocked = AreAlliancesUnlocked(Online().Context());
  findOtherAlliance_->SetActive(unlocked);
  notValid_->SetActive(!unlocked);
  // While alliances are locked, the pages are never set up.
  if (!unlocked) {
    headline_->SetText(Lang::Tran("alliance-locked-headline"));
    descr_->SetText(
        Lang::Tran("alliance-locked-dialog", "Alliance unlock at headquarters level 4"));
    return;
  }
  if (!IsWaitingForAlliance()) return FindOtherAlliances();
  headline_->SetText(Lang::Tran("waiting-for-approval-headline", "Waiting"));
  ShowAlliances();
}

// What the answer was, a notice tells once this is closed.
void WaitingJoinAllianceDialog::OnFrame() {
  BaseDialog::OnFrame();
  // The active button serves as the sign that alliances are unlocked. Without this test the locked
  // dialog would close at once, for want of a request.
  if (!findOtherAlliance_->IsActive() || IsClosed()) return;
  if (!IsWaitingForAlliance()) return Close();
  // The list is compared in each frame, but the pages are rebuilt only on a difference.
  if (alliances_ != AlliancesToAnswer()) ShowAlliances();
}

void WaitingJoinAllianceDialog::ShowAlliances() {
  alliances_ = AlliancesToAnswer();
  pager_->Object().SetActive(alliances_.size() > 1);
  pager_->Setup(
      alliances_, [this] { return shown_; },
      [this](int32_t index, const std::string&) { ShowAlliance(index); });
  // Stays on the same alliance if it is still there. Example: of C, B, A the second is shown and C
  // drops out; B is now found at 0. If B itself drops out, find gives the end, 2 of a size of 2,
  // and the first page is shown.
  const auto index = std::ranges::find(alliances_, shown_) - alliances_.begin();
  // The list must not be empty here, as index 0 is read in any case; both callers make sure that a
  // request is waiting.
  ShowAlliance(index < std::ssize(alliances_) ? index : 0);
}

void WaitingJoinAllianceDialog::ShowAlliance(int32_t index) {
  shown_ = alliances_[index];
  descr_->SetText(Lang::Tran("waiting-for-approval",
                             {{"ALLIANCENAME", AsQuoted(NameOfAlliance(shown_))}},
                             "Waiting For [ALLIANCENAME] To Approve Request"));
  // Pages are counted from 1 for the player: index 0 of 3 is shown as 1 and 3.
  position_->SetText(
      Lang::Tran("number-of-number", {{"Numerator", std::to_string(index + 1)},
                                      {"Denominator", std::to_string(alliances_.size())}}));
}

void WaitingJoinAllianceDialog::CancelWaitingClicked() {
  // The alliance on the page may have dropped out since the last frame; then there is nothing to
  // cancel.
  if (Contains(AlliancesToAnswer(), shown_)) CancelAllianceJoinCommand::Enqueue(Online(), shown_);
  // Asked after the cancelling: with no request left the search opens, otherwise the dialog stays,
  // and OnFrame picks up the shorter list.
  if (!IsWaitingForAlliance()) return FindOtherAlliances();
  Service<TouchRouter>().EndClicksOn(*findOtherAlliance_);  // the button is for another one now
}

void WaitingJoinAllianceDialog::FindOtherAlliances() {
  // Several paths lead here, and a second call after closing would open the join dialog twice.
  if (IsClosed()) return;
  Close();
  JoinAllianceDialog::Show();
}

REGISTER_COMPONENT(WaitingJoinAllianceDialog);

}  // namespace vorn

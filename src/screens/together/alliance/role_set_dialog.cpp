/*
 * Shows the seats of one role as a grid, with a cell for each holder and an empty one for each
 * free seat. ShowSeats pairs the holders with the seats and RoleSetItem draws one of them. A tap
 * on a cell goes to ChooseRoleHolder, its clear button to AskToTakeRole. The dialog changes
 * nothing itself: it is drawn anew when the alliance reports a change of its members.
 */
#include "screens/together/alliance/role_set_dialog.h"

#include <algorithm>
#include <utility>
#include <vector>

#include "config/entities/same_record.h"
#include "engine/templates/settings.h"
#include "engine/widgets/text/label.h"
#include "model/alliance/alliance.h"
#include "model/alliance/alliance_roles.h"
#include "model/profile/player_name.h"
#include "model/profile/user_profile.h"
#include "records/config/meta.h"
#include "screens/player/emblems/emblem_symbol.h"
#include "screens/together/alliance/role_changes.h"
#include "screens/together/alliance/role_summary.h"
#include "session/session.h"
#include "ui/buttons/button_symbol.h"
#include "ui/dialogs/dialog_symbol.h"
#include "ui/highlights/action_highlight_ui.h"
#include "ui/symbols/resource_amount_symbol.h"
#include "ui/tables/generic_selector_grid.h"

namespace vorn {

// ---- RoleSetItem ----

void RoleSetItem::Populate(const config::AllianceRole& role, AllianceMember* holder) {
  emptyContainer_->SetActive(!holder);
  filledContainer_->SetActive(holder != nullptr);
  Object().Get<VornButton>()->SetHighlightKey("assignrole:" + role.id);
  // The rest belongs to a holder, and for a free seat its container is hidden.
  if (!holder) return;
  nameLabel_->SetText(ShownName(holder->name));
  playerEmblem_->Setup(*holder);
  honorAmount_->Set(config::ResourceType::Honour, holder->honor);
  // There is always a king. He doesn't resign, but hands over.
  const bool isKings = SameRecord(&role, GetCreatorRole(Data()));
  // The hint shows on the king's seat, and there only to the king himself.
  handOver_->SetActive(isKings && holder == User().AllianceMembership());
  clearButton_->Object().SetActive(!isKings);
  clearButton_->Object().Get<VornButton>()->SetHighlightKey("clearrole:" + role.id);
  clearButton_->ResetOnClick(*this, [holder] { AskToTakeRole(*holder); });
}

void RoleSetItem::Declare(Settings& settings) {
  Component::Declare(settings);
  settings.Require("emptyContainer", emptyContainer_);
  settings.Require("filledContainer", filledContainer_);
  settings.Require("nameLabel", nameLabel_);
  settings.Require("playerEmblem", playerEmblem_);
  settings.Require("honorAmount", honorAmount_);
  settings.Require("handOver", handOver_);
  settings.Require("clearButton", clearButton_);
}

REGISTER_COMPONENT(RoleSetItem);

// ---- RoleSetDialog ----

RoleSetDialog* RoleSetDialog::Show(const ObjectTemplate* dialog, const config::AllianceRole& role) {
  auto* opened = RootUI::AddDialogPrefab<RoleSetDialog>(dialog);
  // The role is set after the dialog has been added, so code that needs role_ belongs in
  // OnFirstFrame or later, not in the creation.
  if (opened) opened->role_ = &role;
  return opened;
}

void RoleSetDialog::OnFirstFrame() {
  BaseDialog::OnFirstFrame();
  Alliance* alliance = User().GetAlliance();
  if (!alliance) return;
  Frame()->SetTitle(
      GetLocalisedFromNumber(Data(), role_, alliance->Members().GetMaxRoleCount(role_)));
  ShowSeats();
  // ShowSeats fetches the alliance again instead of keeping this pointer, as the user may be in
  // none by then.
  Listen(alliance->Members().changed, [this] { ShowSeats(); });
}

void RoleSetDialog::ShowSeats() {
  Alliance* alliance = User().GetAlliance();
  if (!alliance) return;
  summary_->Show(*alliance, *role_);
  const AllianceMembers& members = alliance->Members();
  std::vector<AllianceMember*> seats = members.FindByRole(role_);
  // Free seats are the null pointers that resize adds: 2 holders with a maximum of 5 give 5 cells,
  // 3 of them null. The larger number counts, so 4 holders with a maximum of 3 stay 4 and nobody
  // is cut off.
  seats.resize(std::max(seats.size(), static_cast<size_t>(members.GetMaxRoleCount(role_))));
  // The first function fills a cell, the second answers a tap; both get null for a free seat.
  grid_->Populate(
      std::move(seats),
      [this](RoleSetItem& seat, AllianceMember* holder) { seat.Populate(*role_, holder); },
      [this](RoleSetItem&, AllianceMember* holder) { ChooseRoleHolder(*role_, holder); });
}

void RoleSetDialog::Declare(Settings& settings) {
  BaseDialog::Declare(settings);
  settings.Require("summary", summary_);
  settings.Require("grid", grid_);
}

REGISTER_COMPONENT(RoleSetDialog);

}  // namespace vorn

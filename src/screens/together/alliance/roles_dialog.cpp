/*
 * Lists the roles that can be given in the user's alliance, with the number of holders and seats
 * of each. RolesDialog gathers and sorts the roles once, when it is created, and RoleItem draws
 * one of them and opens its seats on a tap. When the members change, the grid is refreshed with
 * the same roles.
 */
#include "screens/together/alliance/roles_dialog.h"

#include <algorithm>
#include <string>
#include <vector>

#include "config/entities/same_record.h"
#include "config/game_data.h"
#include "engine/templates/settings.h"
#include "engine/widgets/sprites/sprite.h"
#include "engine/widgets/text/label.h"
#include "foundation/text/lang.h"
#include "model/alliance/alliance.h"
#include "model/alliance/alliance_roles.h"
#include "model/profile/user_profile.h"
#include "records/config/meta.h"
#include "records/config/ui.h"
#include "screens/together/alliance/role_set_dialog.h"
#include "screens/together/alliance/role_summary.h"
#include "session/session.h"
#include "ui/buttons/button_symbol.h"
#include "ui/highlights/action_highlight_ui.h"
#include "ui/tables/qv_pooled_ui_table.h"

namespace vorn {

// ---- RoleItem ----

void RoleItem::Populate(const config::AllianceRole& role) {
  nameLabel_->SetText(GetLocalisedRolePlural(Data(), &role));
  descLabel_->SetText(GetLocalisedRoleDesc(Data(), &role, /*female=*/false));
  // The user may have left before the dialog closes; the count then keeps its text.
  if (const Alliance* alliance = User().GetAlliance()) {
    const AllianceMembers& members = alliance->Members();
    countLabel_->SetText(Lang::Tran("alliance-role-count",
                                    {{"current", std::to_string(members.GetRoleCount(&role))},
                                     {"max", std::to_string(members.GetMaxRoleCount(&role))}},
                                    "[current] / [max]"));
  }
  ShowRoleBadge(imageSprite_, role);
  Object().Get<VornButton>()->SetHighlightKey("role:" + role.id);
  // The button keeps a reference to the role. That works because Populate is handed the records of
  // the game data and not copies of them.
  Object().Get<ButtonSymbol>()->ResetOnClick(
      *this, [this, &role] { RoleSetDialog::Show(roleSetDialog_, role); });
}

void RoleItem::Declare(Settings& settings) {
  Component::Declare(settings);
  settings.Require("nameLabel", nameLabel_);
  settings.Require("descLabel", descLabel_);
  settings.Require("countLabel", countLabel_);
  settings.Require("imageSprite", imageSprite_);
  settings.Require("roleSetDialog", roleSetDialog_);
}

REGISTER_COMPONENT(RoleItem);

// ---- RolesDialog ----

RolesDialog* RolesDialog::Show() {
  return RootUI::LoadShowDialog<RolesDialog>(&config::UIConfig::rolesDialog);
}

// The smallest circle first. Everybody has the default role, so there is nothing to choose.
void RolesDialog::OnCreated() {
  // Show passes nothing to this dialog, so unlike RoleSetDialog it can be filled as early as its
  // creation.
  BaseDialog::OnCreated();
  Alliance* alliance = User().GetAlliance();
  if (!alliance) return;
  std::vector<const config::AllianceRole*> roles;
  // The loop goes by reference because the addresses are kept in the list; those of copies would
  // dangle after each round.
  for (const config::AllianceRole& role : Data().allianceRoleConfigs) {
    const bool isChosen = !role.roleIsDisabled && !SameRecord(&role, GetDefaultRole(Data()));
    // ShouldShowRole has the last word, for this alliance, after the disabled roles and the
    // default one are out.
    if (isChosen && ShouldShowRole(Data(), &role, alliance)) roles.push_back(&role);
  }
  // Sorted by the number of seats, and stable, so equal limits keep the order of the config: 10,
  // 1, 3, 1 become 1, 1, 3, 10 with the two ones as they stood.
  std::ranges::stable_sort(roles, {}, &config::AllianceRole::maxLimit);
  grid_->Populate(std::move(roles),
                  [](RoleItem& item, const config::AllianceRole* role) { item.Populate(*role); });
  // Neither the choice of roles nor their order is worked out again here; a role that comes to be
  // shown later appears when the dialog is next opened.
  Listen(alliance->Members().changed, [this] { grid_->Refresh(); });
}

void RolesDialog::Declare(Settings& settings) {
  BaseDialog::Declare(settings);
  settings.Require("grid", grid_);
}

REGISTER_COMPONENT(RolesDialog);

}  // namespace vorn

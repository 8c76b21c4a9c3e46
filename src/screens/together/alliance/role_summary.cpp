/*
 * Fills the panel that describes a role, with its badge, description, bonus and number of holders.
 * It keeps no state, so its owners call Show again when the members change.
 */
#include "screens/together/alliance/role_summary.h"

#include <string>

#include "engine/templates/settings.h"
#include "engine/widgets/sprites/sprite.h"
#include "engine/widgets/text/label.h"
#include "foundation/text/lang.h"
#include "model/alliance/alliance.h"
#include "model/alliance/alliance_roles.h"
#include "model/alliance/role_bonus.h"
#include "records/config/meta.h"
#include "session/session.h"
#include "ui/labels/populate_util.h"

namespace vorn {

void RoleSummary::Show(Alliance& alliance, const config::AllianceRole& role) {
  ShowRoleBadge(badge_, role);
  // The text is about the role and not about one holder, so a fixed form is taken.
  description_->SetText(GetLocalisedRoleDesc(Data(), &role, /*female=*/false));
  PopulateUtil::Activate(bonus_, GetRoleBonusDescription(alliance, role));
  const AllianceMembers& members = alliance.Members();
  // With 2 holders and 5 seats the default text gives "2/5".
  count_->SetText(Lang::Tran("role-count",
                             {{"current", std::to_string(members.GetRoleCount(&role))},
                              {"max", std::to_string(members.GetMaxRoleCount(&role))}},
                             "[current]/[max]"));
  countDesc_->SetText(Lang::Tran(
      "role-count-name", {{"role", GetLocalisedRolePlural(Data(), &role)}}, "[role] selected"));
}

void RoleSummary::Declare(Settings& settings) {
  Component::Declare(settings);
  settings.Require("badge", badge_);
  settings.Require("description", description_);
  settings.Require("bonus", bonus_);
  settings.Require("count", count_);
  settings.Require("countDesc", countDesc_);
}

REGISTER_COMPONENT(RoleSummary);

void ShowRoleBadge(Sprite* sprite, const config::AllianceRole& role) {
  // The ordinary icon stands in for a missing large one. A role may have neither, so the pointer
  // is tested before its id is read.
  const config::MavelAsset* icon = role.largeIcon() ? role.largeIcon() : role.icon();
  PopulateUtil::Activate(sprite, icon ? icon->id : "");
}

}  // namespace vorn

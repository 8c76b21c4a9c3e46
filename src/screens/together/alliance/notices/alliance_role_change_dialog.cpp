/*
 * Fills one dialog template with the various news about the player's membership. Each kind opens
 * the dialog, turns on one group of objects with ShowOnly and then fills the shared widgets
 * through ShowRole or ShowMembership; being kicked builds on the notice for leaving. Both fill
 * methods set the same five widgets, so that nothing from the template or from the other kind of
 * news is left standing. Open may give null, which is checked before a field is touched.
 */
#include "screens/together/alliance/notices/alliance_role_change_dialog.h"

#include <utility>

#include "config/entities/same_record.h"
#include "config/game_data.h"
#include "engine/scene/scene_object_utils.h"
#include "engine/templates/settings.h"
#include "engine/widgets/sprites/sprite.h"
#include "engine/widgets/text/label.h"
#include "foundation/text/lang.h"
#include "model/alliance/alliance.h"
#include "model/alliance/alliance_roles.h"
#include "records/config/meta.h"
#include "records/config/ui.h"
#include "screens/player/emblems/emblem_symbol.h"
#include "screens/together/alliance/alliance_menu.h"
#include "screens/together/alliance/role_summary.h"
#include "session/session.h"
#include "ui/labels/populate_util.h"

namespace vorn {
namespace {

// The default role counts as a demotion whatever he was before. Otherwise it takes the loss of the
// right to change settings: from a role that has it to one that hasn't is a demotion, while a
// change between two roles that both have it is shown as a promotion.
bool IsDemotion(const config::AllianceRole& role, const config::AllianceRole* previous) {
  return SameRecord(&role, GetDefaultRole(Data())) ||
         (previous && previous->canChangeSettings && !role.canChangeSettings);
}

// The name goes in under `alliance-name`, so a text passed here has to write [alliance-name] and
// not [alliance].
std::string TranNamed(std::string_view key, const std::string& allianceName,
                      std::string_view fallback) {
  return Lang::Tran(key, {{"alliance-name", allianceName}}, fallback);
}

}  // namespace

AllianceRoleChangeDialog* AllianceRoleChangeDialog::Open() {
  return RootUI::LoadShowDialog<AllianceRoleChangeDialog>(
      &config::UIConfig::allianceRoleChangeDialog);
}

AllianceRoleChangeDialog* AllianceRoleChangeDialog::ShowJoined(
    const model::AllianceMembershipRequestTO& change) {
  const Alliance* alliance = User().GetAlliance();
  if (!alliance) return nullptr;  // he is out again
  // Queued before the dialog is opened, so the way to the alliance menu stays even if there is no
  // template. The membership is checked again when the callback runs, as he may be out by then.
  Session::Instance().Queues().QueueNonBattle([] {
    if (User().InAlliance()) GoToAllianceMenu();
  });
  AllianceRoleChangeDialog* dialog = Open();
  if (!dialog) return nullptr;
  // The role is all that is read from `change`. TellOfFounding relies on this, as it fills in
  // nothing else; name, motto and flag come from the alliance he is in.
  const bool isFounder = SameRecord(GetRole(Data(), change.role), GetCreatorRole(Data()));
  dialog->ShowOnly(dialog->joined_);
  dialog->joinedTitle_->SetText(isFounder ? Lang::Tran("alliance-created", "Alliance Created!")
                                          : Lang::Tran("alliance-joined", "Alliance Joined!"));
  dialog->ShowMembership(isFounder ? TranNamed("alliance-created-description", alliance->Name(),
                                               "You are now leader of [alliance-name] Alliance!")
                                   : TranNamed("alliance-joined-description", alliance->Name(),
                                               "You are now a member of [alliance-name] Alliance!"),
                         alliance->info.motto, alliance->info.flag.get());
  // The button that leads to the alliance takes the place of the plain one. The other notices
  // leave both as they are.
  dialog->continueButton_->SetActive(false);
  dialog->visitAllianceButton_->SetActive(true);
  return dialog;
}

AllianceRoleChangeDialog* AllianceRoleChangeDialog::ShowRoleChanged(
    const model::AllianceMembershipRequestTO& change) {
  const config::AllianceRole* role = Data().GetAllianceRoleConfigById(change.role);
  // The role is looked up first, so that an unknown one doesn't leave an unfilled dialog on the
  // screen.
  AllianceRoleChangeDialog* dialog = role ? Open() : nullptr;
  if (!dialog) return nullptr;
  // The previous role may be unknown. IsDemotion accepts null for it, and then just the default
  // role counts as a step down.
  const bool isDemotion = IsDemotion(*role, Data().GetAllianceRoleConfigById(change.previousRole));
  dialog->ShowOnly(isDemotion ? dialog->demoted_ : dialog->promoted_);
  dialog->ShowRole(*role);
  return dialog;
}

AllianceRoleChangeDialog* AllianceRoleChangeDialog::ShowKicked(const std::string& allianceName,
                                                               const config::AllianceFlag* flag,
                                                               const std::string& comment) {
  // ShowLeave turns on the right group and sets every text; title and detail are then replaced.
  // The order matters, since ShowLeave would overwrite both.
  AllianceRoleChangeDialog* dialog = ShowLeave(allianceName, flag);
  if (!dialog) return nullptr;
  dialog->kickedTitle_->SetText(Lang::Tran("alliance-kicked"));
  PopulateUtil::Activate(dialog->roleDesc_, comment);
  return dialog;
}

// Name and flag are passed in because he is out by the time this is shown, and his alliance can no
// longer be asked for them.
AllianceRoleChangeDialog* AllianceRoleChangeDialog::ShowLeave(const std::string& allianceName,
                                                              const config::AllianceFlag* flag) {
  AllianceRoleChangeDialog* dialog = Open();
  if (!dialog) return nullptr;
  dialog->ShowOnly(dialog->kicked_);
  dialog->kickedTitle_->SetText(Lang::Tran("alliance-left"));
  dialog->ShowMembership(TranNamed("alliance-leave-description", allianceName,
                                   "You are no longer a member of [alliance-name] alliance"),
                         Lang::Tran("alliance-generic-description"), flag);
  return dialog;
}

AllianceRoleChangeDialog* AllianceRoleChangeDialog::ShowRequest(const std::string& allianceName,
                                                                const config::AllianceFlag* flag) {
  AllianceRoleChangeDialog* dialog = Open();
  if (!dialog) return nullptr;
  dialog->ShowOnly(dialog->requested_);
  dialog->ShowMembership(TranNamed("alliance-request-description", allianceName,
                                   "The Alliance will review your request!"),
                         {}, flag);
  return dialog;
}

// All five groups are turned off before the wanted one is turned on. An object that belongs to two
// groups therefore ends up active; switching group by group in one pass, a later group could turn
// it off again.
void AllianceRoleChangeDialog::ShowOnly(const Objects& shown) {
  for (const Objects* objects : {&promoted_, &demoted_, &kicked_, &joined_, &requested_}) {
    SceneObjectUtils::SetAllActive(false, *objects);
  }
  SceneObjectUtils::SetAllActive(true, shown);
}

void AllianceRoleChangeDialog::ShowRole(const config::AllianceRole& role) {
  // A role without a badge, such as that of all members, has their flag.
  const Alliance* alliance = User().GetAlliance();
  // Either size of icon is enough to count as a badge.
  const bool hasBadge = role.largeIcon() || role.icon();
  ShowRoleBadge(roleSprite_, role);
  // Badge and emblem exclude each other. Without an alliance the emblem stays hidden even if the
  // role has no badge, as there is no flag to take.
  emblemSymbol_->Object().SetActive(!hasBadge && alliance);
  if (!hasBadge && alliance) emblemSymbol_->Setup(*alliance);
  // Used for news about the membership as such; here the name of the role says it.
  PopulateUtil::Activate(about_, "");
  PopulateUtil::Activate(roleName_, GetLocalisedRoleSingular(Data(), &role, User().IsFemale()));
  PopulateUtil::Activate(roleDesc_, GetLocalisedRoleDesc(Data(), &role, User().IsFemale()));
}

void AllianceRoleChangeDialog::ShowMembership(std::string about, std::string detail,
                                              const config::AllianceFlag* flag) {
  // The flag is optional: with null the emblem is hidden and the texts stand alone.
  emblemSymbol_->Object().SetActive(flag != nullptr);
  emblemSymbol_->Setup(flag);
  // The opposite of ShowRole: badge and role name are emptied, because this news isn't about a
  // role.
  PopulateUtil::Activate(roleSprite_, "");
  PopulateUtil::Activate(roleName_, "");
  PopulateUtil::Activate(about_, std::move(about));
  PopulateUtil::Activate(roleDesc_, std::move(detail));
}

void AllianceRoleChangeDialog::Declare(Settings& settings) {
  BaseDialog::Declare(settings);
  // The first five are the groups among which ShowOnly chooses; the rest are single objects.
  settings.Require("promoted", promoted_);
  settings.Require("demoted", demoted_);
  settings.Require("kicked", kicked_);
  settings.Require("joined", joined_);
  settings.Require("requested", requested_);
  settings.Require("joinedTitle", joinedTitle_);
  settings.Require("kickedTitle", kickedTitle_);
  settings.Require("roleName", roleName_);
  settings.Require("about", about_);
  settings.Require("roleDesc", roleDesc_);
  settings.Require("roleSprite", roleSprite_);
  settings.Require("emblemSymbol", emblemSymbol_);
  settings.Require("continueButton", continueButton_);
  settings.Require("visitAllianceButton", visitAllianceButton_);
}

REGISTER_COMPONENT(AllianceRoleChangeDialog);

}  // namespace vorn

/*
 * Carries out the actions that a troop widget offers, each bound to a name in Declare. The line
 * given to Setup is the only state they share, and the user's troop is looked up from it at each
 * call, so an upgrade needs no update here. Without a line, the upgrade has no troop to start from
 * and the details do not open, while the ways to the workshop and to battle still work.
 */
#include "screens/army/troops/base_troop_component.h"

#include "config/entities/levels.h"
#include "config/entities/troop_progress.h"
#include "config/game_data.h"
#include "engine/templates/settings.h"
#include "foundation/text/lang.h"
#include "model/army/troops/player_troops.h"
#include "model/profile/user_profile.h"
#include "model/requirements/requirements.h"
#include "net/commands/army/troop_commands.h"
#include "screens/army/troops/page/troop_detail_dialog.h"
#include "screens/army/workshop/workshop_errand.h"
#include "screens/battle/selection/battle_select_dialog.h"
#include "session/session.h"
#include "sim/world/entity/entity_owner.h"
#include "sim/world/tile_world.h"
#include "ui/dialogs/basic_dialog.h"
#include "ui/dialogs/root_ui.h"
#include "view/highlights/world_highlights.h"

namespace vorn {

OwnedTroop BaseTroopComponent::GetOwnedTroop() const {
  return upgradePath_ ? User().Troops().GetTroopLevelByUpgradePathId(upgradePath_->id) : nullptr;
}

void BaseTroopComponent::HandleUpgrade() {
  const config::TroopTemplate* troop = GetTemplate(Data(), GetOwnedTroop().get());
  const config::TroopTemplate* next = GetNextLevel(Data(), troop);
  // Nothing happens at the last level, or if the next one has a troopStage, as that is not an
  // upgrade to be bought here.
  if (!next || next->troopStage) return;

  Requirements::Eval(Requirements::GetTroopPredicate(*next, User(), true, false), {User()})
      .Act([troopId = troop->id](RequirementActionResult result) {
        if (result.success) UpgradeTroopInstantCommand::CreateAndEnqueue(Online(), troopId);
      });
}

void BaseTroopComponent::HandleGoToWorkshop() {
  // The dialogs close before the check, so they are gone even where nothing can be pointed to.
  RootUI::Instance().CloseAllDialogs();
  if (!WorldHighlights::CanPointToWorldEntity()) return;
  if (TileEntity* workshop = PrimaryWorld()->DefensiveOwner()->Workshop()) {
    WorldHighlights::PointToWorldEntity(*workshop);
    // The errand is sent only with a line; without one the workshop is still pointed out.
    if (upgradePath_) WorkshopErrand::Send(*upgradePath_);
  } else {
    BasicDialog::Show(Lang::Tran("workshop-needed"));
  }
}

void BaseTroopComponent::HandleDetails() {
  // Without a line the dialog is not even created, so it cannot be left open and empty.
  auto* dialog =
      upgradePath_ ? RootUI::AddDialogPrefab<TroopDetailDialog>(troopDetailDialogPrefab_) : nullptr;
  if (!dialog) return;
  dialog->SetTroops({}, *upgradePath_);
  // The dialog is opened here for reading only, so its upgrade buttons are turned off.
  dialog->ShowUpgradeButtons(false);
}

void BaseTroopComponent::HandleGetXp() {
  // Only the first button has an action; the other just names the way out.
  BasicDialog::Show(
      Lang::Tran("getxp-prompt", "Get XP by taking them into battle!"),
      {{Lang::Tran("button-battlenow", "BATTLE NOW!"), [] { BattleSelectDialog::Show(); }},
       {Lang::Tran("button-close", "Close")}});
}

void BaseTroopComponent::HandleGetSpark() {
  BattleSelectDialog::Show();
}

void BaseTroopComponent::Declare(Settings& settings) {
  Component::Declare(settings);
  settings.Add("troopDetailDialogPrefab", troopDetailDialogPrefab_);
  settings.Action("HandleUpgrade", this, &BaseTroopComponent::HandleUpgrade);
  settings.Action("HandleGoToWorkshop", this, &BaseTroopComponent::HandleGoToWorkshop);
  settings.Action("HandleDetails", this, &BaseTroopComponent::HandleDetails);
  settings.Action("HandleGetXp", this, &BaseTroopComponent::HandleGetXp);
  settings.Action("HandleGetSpark", this, &BaseTroopComponent::HandleGetSpark);
}

}  // namespace vorn

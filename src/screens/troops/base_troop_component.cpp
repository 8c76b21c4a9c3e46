/*
 * Lets a widget act on the user's troop of one upgrade path: raise it by a level, or lead the user
 * to the workshop. Setup stores just the path, and the owned troop is looked up at each use, so a
 * level gained in between counts at once. Without a path the lookup gives null.
 */
#include "screens/troops/base_troop_component.h"

#include "config/entities/levels.h"
#include "config/entities/troop_progress.h"
#include "config/game_data.h"
#include "engine/templates/settings.h"
#include "foundation/text/lang.h"
#include "model/army/troops/player_troops.h"
#include "model/profile/user_profile.h"
#include "model/requirements/requirements.h"
#include "net/commands/army/troop_commands.h"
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
  // Ends here at the highest level, and also when the next level has a troopStage.
  if (!next || next->troopStage) return;

  Requirements::Eval(Requirements::GetTroopPredicate(*next, User(), true, false), {User()})
      .Act([troopId = troop->id](RequirementActionResult result) {
        if (result.success) UpgradeTroopInstantCommand::CreateAndEnqueue(Online(), troopId);
      });
}

void BaseTroopComponent::HandleGoToWorkshop() {
  // Happens before the check, so the dialogs close even where nothing can be pointed to.
  RootUI::Instance().CloseAllDialogs();
  if (!WorldHighlights::CanPointToWorldEntity()) return;
  if (TileEntity* workshop = PrimaryWorld()->DefensiveOwner()->Workshop()) {
    WorldHighlights::PointToWorldEntity(*workshop);
  } else {
    BasicDialog::Show(Lang::Tran("workshop-needed"));
  }
}

void BaseTroopComponent::Declare(Settings& settings) {
  Component::Declare(settings);
  settings.Action("HandleUpgrade", this, &BaseTroopComponent::HandleUpgrade);
  settings.Action("HandleGoToWorkshop", this, &BaseTroopComponent::HandleGoToWorkshop);
}

}  // namespace vorn

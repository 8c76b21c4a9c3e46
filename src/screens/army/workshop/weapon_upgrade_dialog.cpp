/*
 * Opens the dialog in which a troop's next weapon is ordered and fills it from two levels: the one
 * the player owns and the one that follows. Show looks up the owned level, checks that a stage
 * comes next, and only then loads the dialog. It keeps the owned level in current_, which the
 * button's action later hands to ForgeNextWeapon together with the dialog itself.
 */
#include "screens/army/workshop/weapon_upgrade_dialog.h"

#include "config/entities/levels.h"
#include "config/entities/troop_progress.h"
#include "config/entities/troops.h"
#include "config/game_data.h"
#include "engine/templates/settings.h"
#include "engine/widgets/text/label.h"
#include "foundation/text/lang.h"
#include "model/army/troops/player_troops.h"
#include "records/config/entity.h"
#include "records/config/ui.h"
#include "screens/army/troops/page/troop_detail_panel.h"
#include "screens/army/workshop/upgrade_preview.h"
#include "screens/army/workshop/weapon_forging.h"
#include "session/session.h"
#include "ui/costs/multi_cost_button.h"
#include "ui/dialogs/dialog_symbol.h"
#include "ui/labels/populate_util.h"
#include "ui/symbols/faction_specific_component.h"

namespace vorn {

WeaponUpgradeDialog* WeaponUpgradeDialog::Show(const config::TroopUpgradePath& line) {
  const OwnedTroop owned = User().Troops().GetTroopLevelByUpgradePathId(line.id);
  const config::TroopTemplate* current = GetTemplate(Data(), owned.get());
  // The code below dereferences the owned record, the current level and the next level without
  // testing them again, so it relies on this check coming first.
  if (!IsStageUpgradeAvailable(Data(), current)) return nullptr;
  auto* dialog =
      RootUI::LoadShowDialog<WeaponUpgradeDialog>(&config::UIConfig::upgradeWeaponDialog);
  if (!dialog) return nullptr;
  // HandleStartUpgrade dereferences this without a test, so it has to be set before the player can
  // reach the button.
  dialog->current_ = current;
  const config::FactionConfig* faction = GetTroopFaction(current);
  const std::string factionId = faction ? faction->id : "";
  if (dialog->Frame()) {
    dialog->Frame()->SetTitle(Lang::TranForFaction("weapon-upgrade-subheader", factionId));
  }
  const config::TroopTemplate& next = *GetNextLevel(Data(), current);
  const std::string description = Lang::TranForFaction("weapons-upgrade-desc", factionId);
  const std::string lostXp = DescribeLostXp(*owned, next);
  // The sentence about lost experience brings its separating space with it, so a troop that loses
  // nothing gets the plain description.
  PopulateUtil::Populate(dialog->descriptionLabel_,
                         lostXp.empty() ? description : description + " " + lostXp);
  SetUpFactionVisuals(dialog->Object(), faction);
  dialog->troop_->SetTemplate(*current);
  dialog->preview_->ShowWeapon(*current);
  // The price is that of the level to be reached, while the troop and the preview above are given
  // the current one.
  dialog->upgradeButton_->SetupCosts(next.costs);
  return dialog;
}

void WeaponUpgradeDialog::Declare(Settings& settings) {
  BaseDialog::Declare(settings);
  settings.Require("troop", troop_);
  settings.Require("preview", preview_);
  settings.Add("descriptionLabel", descriptionLabel_);
  settings.Require("upgradeButton", upgradeButton_);
  settings.Action("HandleStartUpgrade", this, &WeaponUpgradeDialog::HandleStartUpgrade);
}

void WeaponUpgradeDialog::HandleStartUpgrade() {
  ForgeNextWeapon(*current_, *this);
}

REGISTER_COMPONENT(WeaponUpgradeDialog);

}  // namespace vorn

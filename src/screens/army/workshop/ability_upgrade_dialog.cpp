/*
 * Runs the dialog that raises a troop's technique level. Show accepts only a line the user owns a
 * troop of, stores it and calls Refresh, which fills the preview, costs and requirements; a change
 * in the user's resources calls Refresh again. The upgrade button puts the same costs through the
 * requirement check, and on success the command is sent and its effect read back from the owned
 * record. Only a level that really changed leads to the completion dialog.
 */
#include "screens/army/workshop/ability_upgrade_dialog.h"

#include "config/entities/techniques.h"
#include "config/entities/troop_progress.h"
#include "config/entities/troops.h"
#include "config/game_data.h"
#include "engine/templates/settings.h"
#include "foundation/text/lang.h"
#include "model/army/troops/player_troops.h"
#include "model/army/troops/troop_state.h"
#include "model/requirements/requirements.h"
#include "model/requirements/resource_predicate.h"
#include "net/commands/army/troop_commands.h"
#include "records/config/combat.h"
#include "records/config/entity.h"
#include "records/config/ui.h"
#include "records/net/model.h"
#include "screens/army/troops/page/troop_detail_panel.h"
#include "screens/army/workshop/upgrade_preview.h"
#include "screens/army/workshop/upgrade_troop_complete_dialog.h"
#include "session/session.h"
#include "ui/buttons/button_symbol.h"
#include "ui/costs/multi_cost_button.h"
#include "ui/dialogs/dialog_symbol.h"
#include "ui/requirements/requirement_symbol.h"
#include "ui/symbols/faction_specific_component.h"

namespace vorn {
namespace {

OwnedTroop FindOwned(const config::TroopUpgradePath& line) {
  return User().Troops().GetTroopLevelByUpgradePathId(line.id);
}

// All at once, so that one remedy offers what is missing of all. Null for one that is free.
PredicatePtr CostsOfNextLevel(const config::TroopUpgradePath& line) {
  // A troop that is not owned has no costs either, so it gives null just as a free upgrade does.
  const OwnedTroop owned = FindOwned(line);
  const auto costs = owned ? User().Troops().GetCostApplyUpgradeTechnique(*owned)
                           : std::vector<config::Resource>();
  return costs.empty() ? nullptr : ResourcePredicate::Create(costs);
}

}  // namespace

AbilityUpgradeDialog* AbilityUpgradeDialog::Show(const config::TroopUpgradePath& line) {
  if (!FindOwned(line)) return nullptr;
  auto* dialog =
      RootUI::LoadShowDialog<AbilityUpgradeDialog>(&config::UIConfig::upgradeAbilityDialog);
  if (!dialog) return nullptr;
  // The line must be set before Refresh, which without one finds no troop and returns.
  dialog->line_ = &line;
  dialog->Refresh();
  return dialog;
}

void AbilityUpgradeDialog::Declare(Settings& settings) {
  BaseDialog::Declare(settings);
  settings.Require("troop", troop_);
  settings.Require("preview", preview_);
  settings.Add("cycleButton", cycleButton_);
  settings.Require("upgradeButton", upgradeButton_);
  settings.Require("requirement", requirement_);
  settings.Action("UpgradeButtonClicked", this, &AbilityUpgradeDialog::UpgradeButtonClicked);
}

void AbilityUpgradeDialog::OnCreated() {
  BaseDialog::OnCreated();
  if (cycleButton_) cycleButton_->ResetOnClick(*this, [this] { preview_->NextTechnique(); });
  // Bound at creation, so a change of resources may arrive before Show has set the line; Refresh
  // allows for that.
  Listen(User().resources.changed, [this](const auto&...) { Refresh(); });
}

void AbilityUpgradeDialog::Refresh() {
  // A missing line or troop is passed on as null and ends at the check for a first technique
  // below. A troop without techniques stops there too, and the dialog keeps what it showed.
  const OwnedTroop owned = line_ ? FindOwned(*line_) : nullptr;
  const config::TroopTemplate* troop = GetTemplate(Data(), owned.get());
  const config::TechniqueTemplate* first = GetTechnique(troop, 0);
  if (IsClosed() || !first) return;
  // Several techniques share one level, so the title turns general and the cycle button appears;
  // with a single one the title names it.
  const bool hasSeveral = GetTechniques(troop).size() > 1;
  if (Frame()) {
    Frame()->SetTitle(hasSeveral
                          ? Lang::Tran("tech-upgrade-screen-title-multiple-techniques",
                                       "Improve Special Abilities")
                          : Lang::Tran("tech-upgrade-screen-title",
                                       {{"name", Lang::Tran(first->name)}}, "Upgrade [name]"));
  }
  if (cycleButton_) cycleButton_->Object().SetActive(hasSeveral);
  SetUpFactionVisuals(Object(), GetTroopFaction(troop));
  troop_->SetTemplate(*troop);
  preview_->ShowTechniques(*troop, owned->techniqueLevel);
  // The button and the requirement both take their costs from GetCostApplyUpgradeTechnique, so
  // what is shown is also what the click checks.
  upgradeButton_->SetupCosts(User().Troops().GetCostApplyUpgradeTechnique(*owned));
  requirement_->SetRequirements(CostsOfNextLevel(*line_));
}

// The level is read before the command, which changes the record itself.
void AbilityUpgradeDialog::UpgradeButtonClicked() {
  const TroopState state = GetTroopState(Online().Context(), FindOwned(*line_).get());
  // At the maximum there is no further level to buy, so the click does nothing.
  if (HasState(state, TroopState::TechniqueMaximum)) return;
  // The line is captured by value next to the dialog's Handle, because the result may arrive after
  // the dialog has gone. The upgrade then still goes ahead, and only the closing is left out.
  Requirements::Eval(CostsOfNextLevel(*line_), {User()})
      .Act([dialog = Handle(this), line = line_](RequirementActionResult result) {
        // Looked up again here, as the troop may have changed between the click and this result.
        const OwnedTroop owned = result.success ? FindOwned(*line) : nullptr;
        if (!owned) return;
        const int32_t before = owned->techniqueLevel;
        UpgradeTechniqueCommand::CreateAndEnqueue(Online(), owned->troopId);
        // An unchanged level means the command had no effect: going from 3 to 4 continues, while 3
        // and still 3 returns and leaves the dialog open.
        if (owned->techniqueLevel == before) return;
        if (dialog) dialog->Close();
        // The template is fetched after the command, so the completion dialog gets the troop as
        // the record now stands.
        UpgradeTroopCompleteDialog::Show(*GetTemplate(Data(), owned.get()),
                                         /*weaponUpgrade=*/false);
      });
}

REGISTER_COMPONENT(AbilityUpgradeDialog);

}  // namespace vorn

/*
 * Runs the dialog from which one troop's weapon and abilities are upgraded. Show() stores the
 * troop's upgrade path in line_, and SetAllButtons() then looks the owned troop up again by that
 * path on each refresh, so the dialog keeps no copy of level or experience. The refresh fills the
 * previews and decides for both buttons whether they are open or locked, and why. Presses on an
 * open button lead to the upgrade dialogs or forge at once, while presses on a locked one may
 * offer to skip the upgrade in progress. They all share one press guard, AllowPress().
 */
#include "screens/army/workshop/research_lab_select_dialog.h"

#include "config/entities/levels.h"
#include "config/entities/troop_progress.h"
#include "config/entities/troops.h"
#include "config/game_data.h"
#include "engine/templates/settings.h"
#include "engine/widgets/controls/progress_bar.h"
#include "engine/widgets/text/label.h"
#include "foundation/text/lang.h"
#include "model/army/power_cores/power_core_rules.h"
#include "model/army/troops/player_troops.h"
#include "model/army/troops/troop_state.h"
#include "records/config/entity.h"
#include "records/config/ui.h"
#include "records/net/model.h"
#include "screens/army/power_cores/panels/power_core_research_lab_panel.h"
#include "screens/army/troops/page/troop_detail_panel.h"
#include "screens/army/troops/waiting/skip_troop_upgrade_dialog.h"
#include "screens/army/troops/xp_text.h"
#include "screens/army/workshop/ability_upgrade_dialog.h"
#include "screens/army/workshop/upgrade_preview.h"
#include "screens/army/workshop/weapon_forging.h"
#include "screens/army/workshop/weapon_upgrade_dialog.h"
#include "screens/army/workshop/workshop_state.h"
#include "session/session.h"
#include "ui/buttons/button_symbol.h"
#include "ui/dialogs/dialog_symbol.h"
#include "ui/labels/populate_util.h"
#include "ui/requirements/requirement_symbol.h"
#include "ui/symbols/faction_specific_component.h"
#include "ui/symbols/rooster_symbol.h"

namespace vorn {
namespace {

constexpr int64_t kPressGuardTimeMs = 1500;

}  // namespace

ResearchLabSelectDialog* ResearchLabSelectDialog::Show(const config::TroopUpgradePath& line) {
  // Ownership is checked before anything is loaded, so a caller gets null and no dialog appears
  // for a troop the user lacks.
  if (!User().Troops().GetTroopLevelByUpgradePathId(line.id)) return nullptr;
  auto* dialog =
      RootUI::LoadShowDialog<ResearchLabSelectDialog>(&config::UIConfig::researchLabSelectDialog);
  if (!dialog) return nullptr;
  User().Troops().AutoUnlockSlots();
  // Until this is set Owned() returns null, so a refresh during loading has no troop to show. That
  // is why the buttons are filled explicitly right after. Only the address is kept, so the path
  // must outlive the dialog.
  dialog->line_ = &line;
  dialog->SetAllButtons();
  return dialog;
}

void ResearchLabSelectDialog::Declare(Settings& settings) {
  BaseDialog::Declare(settings);
  settings.Require("troop", troop_);
  settings.Require("ability", ability_);
  settings.Require("weapon", weapon_);
  settings.Require("abilityLock", abilityLock_);
  settings.Require("weaponLock", weaponLock_);
  settings.Require("weaponButton", weaponButton_);
  settings.Require("weaponTime", weaponTime_);
  settings.Require("weaponLostXp", weaponLostXp_);
  settings.Require("experience", experience_);
  settings.Require("xpBar", xpBar_);
  settings.Require("xpLabel", xpLabel_);
  settings.Add("abilityRooster", abilityRooster_);
  settings.Add("powerCores", powerCores_);
  settings.Action("AbilityUpgradeClicked", this, &ResearchLabSelectDialog::AbilityUpgradeClicked);
  settings.Action("WeaponUpgradeClicked", this, &ResearchLabSelectDialog::WeaponUpgradeClicked);
  settings.Action("AbilityUpgradeLockedClicked", this,
                  &ResearchLabSelectDialog::AbilityUpgradeLockedClicked);
  settings.Action("WeaponUpgradeLockedClicked", this,
                  &ResearchLabSelectDialog::WeaponUpgradeLockedClicked);
}

void ResearchLabSelectDialog::OnCreated() {
  BaseDialog::OnCreated();
  // The whole dialog is rebuilt on a change. The ability preview still keeps its place among
  // several techniques, because it starts over only when the upgrade path differs.
  Listen(User().Troops().troopsChanged, [this] { SetAllButtons(); });
}

OwnedTroop ResearchLabSelectDialog::Owned() const {
  return line_ ? User().Troops().GetTroopLevelByUpgradePathId(line_->id) : nullptr;
}

// What was begun in a dialog above it shows here.
void ResearchLabSelectDialog::OnEnabled() {
  BaseDialog::OnEnabled();
  SetAllButtons();
}

// ---- What it offers ----

void ResearchLabSelectDialog::SetAllButtons() {
  const OwnedTroop owned = Owned();
  const config::TroopTemplate* troop = GetTemplate(Data(), owned.get());
  // This also protects the two button set-ups below, which look the troop up again and use it
  // without a check of their own.
  if (!troop) return;
  if (Frame()) {
    Frame()->SetTitle(Lang::Tran("tech-upgrade-screen-title",
                                 {{"name", Lang::Tran(line_->troopIdentity()->name)}},
                                 "Upgrade [name]"));
  }
  troop_->SetTemplate(*troop);
  ability_->ShowTechniques(*troop, owned->techniqueLevel);
  weapon_->ShowWeapon(*troop);
  SetUpFactionVisuals(Object(), GetTroopFaction(troop));
  SetUpAbilityButton();
  SetUpWeaponButton();
  // The power core panel is optional in the layout, unlike the widgets declared with Require, so
  // all that concerns it has to stay below this line.
  if (!powerCores_) return;
  const bool hasSlot = HasPowerCoreSlots(Online().Context(), troop);
  powerCores_->Object().SetActive(hasSlot);
  // The panel is handed this dialog's own guard, so that its presses and those on the dialog's
  // buttons count against the same nextPressAt_.
  powerCores_->pressChecker = [this] { return AllowPress(); };
  if (hasSlot) powerCores_->SetUp(*troop);
}

void ResearchLabSelectDialog::SetUpAbilityButton() {
  const TroopState state = GetTroopState(Online().Context(), Owned().get());
  const bool isMaximum = HasState(state, TroopState::TechniqueMaximum);
  // Two things lock the ability button: the last technique level, and a weapon upgrade of this
  // same troop. If both hold, the label names the maximum, since waiting would not open the
  // button.
  abilityLock_->SetMet(!isMaximum && !HasState(state, TroopState::IsStageUpgrading));
  if (abilityRooster_) {
    abilityRooster_->Refresh(HasState(state, TroopState::TechniqueUpgradeAvailable) ? 1 : 0);
  }
  abilityLock_->SetLabelOverride(
      isMaximum ? Lang::Tran("ability-level-at-maximum", "Ability is at maximum level")
                : Lang::Tran("upgrade-ability-locked-desc"));
}

// Finds the first obstacle to the next weapon and shows it as the reason; an empty reason means
// the button is open. The order matters: the last weapon, then the workshop, then experience, then
// levels still to be gained, and last another upgrade in progress. The later cases use next
// without a check and rely on isBest having been ruled out.
void ResearchLabSelectDialog::SetUpWeaponButton() {
  const OwnedTroop owned = Owned();
  const config::TroopTemplate* troop = GetTemplate(Data(), owned.get());
  const config::TroopTemplate* next = GetNextLevel(Data(), troop);
  const config::TroopTemplate* stage = FindNextStage(Data(), *troop);
  const bool isBest = !stage;
  const bool hasWorkshop = !IsWorkshopUnderConstruction() && !IsWorkshopTooLowFor(*troop);
  // Experience counts here only while the next level is an ordinary one. If the next level itself
  // brings a weapon, its xpRequired doesn't lock the button.
  const bool needsXp = !isBest && hasWorkshop && !next->troopStage && owned->xp < next->xpRequired;
  std::string reason;
  if (isBest) {
    reason = Lang::Tran("weapon-best");
  } else if (!hasWorkshop) {
    reason = IsWorkshopUnderConstruction()
                 ? Lang::Tran("weapon-upgrade-workshop-rebuilt")
                 : Lang::Tran("weapon-upgrade-research-lab-upgrade-required",
                              "You need to upgrade your Research Lab");
  } else if (needsXp) {
    reason =
        Lang::Tran("weapon-upgrade-troop-xp-required", "You need to get more xp for this troop");
    // With 300 xp of 400 required the bar stands at 0.75. needsXp implies xp below xpRequired, so
    // the divisor is above zero as long as xp isn't negative.
    xpBar_->SetValue(static_cast<float>(owned->xp) / static_cast<float>(next->xpRequired));
    xpLabel_->SetText(GetXpText(owned->xp, next->xpRequired));
  } else if (!next->troopStage) {
    reason = Lang::Tran("weapon-upgrade-level-first");
  } else if (!User().Troops().GetUpgradingTroopId().empty()) {  // the one that passes by itself
    reason = Lang::Tran("weapon-upgrade-complete-current-upgrade",
                        "You need to complete the current upgrade before upgrading your troop "
                        "further");
  }
  // Judged by the next weapon even if ordinary levels lie before it, so a locked button already
  // shows the right caption and whether there is a time to wait.
  const bool isAtOnce = stage && IsForgedAtOnce(*stage);
  weaponButton_->SetKey(isAtOnce ? "button-upgrade-now" : "button-upgrade");
  weaponTime_->SetActive(!isAtOnce);
  // An empty reason implies that next exists and carries a stage, which makes the dereference
  // valid. While the button is locked, no loss is announced.
  PopulateUtil::Activate(weaponLostXp_, reason.empty() ? DescribeLostXp(*owned, *next) : "");
  experience_->SetActive(needsXp);
  weaponLock_->SetMet(reason.empty());
  weaponLock_->SetLabelOverride(std::move(reason));
}

// ---- What the player does ----

bool ResearchLabSelectDialog::AllowPress() {
  const int64_t now = DateTimeToUnixMs(Online().Context().Now());
  if (now <= nextPressAt_) return false;
  nextPressAt_ = now + kPressGuardTimeMs;
  return true;
}

void ResearchLabSelectDialog::CloseClicked() {
  // Closing passes the guard too, so the second tap of a double tap on an upgrade button can't
  // close the dialog. The back button and the Escape key come through here as well.
  if (AllowPress()) Close();
}

void ResearchLabSelectDialog::AbilityUpgradeClicked() {
  if (AllowPress()) AbilityUpgradeDialog::Show(*line_);
}

void ResearchLabSelectDialog::WeaponUpgradeClicked() {
  if (!AllowPress()) return;
  const config::TroopTemplate* troop = GetTemplate(Data(), Owned().get());
  const config::TroopTemplate* next = GetNextLevel(Data(), troop);
  // Must agree with the caption chosen in SetUpWeaponButton(): a weapon without cost for its
  // waiting time is forged right here, any other gets a dialog of its own first.
  if (next && IsForgedAtOnce(*next)) {
    ForgeNextWeapon(*troop, *this);
  } else {
    WeaponUpgradeDialog::Show(*line_);
  }
}

void ResearchLabSelectDialog::AbilityUpgradeLockedClicked() {
  const OwnedTroop owned = Owned();
  // A troop that isn't in the workshop has a start time of 0, for instance when its ability is
  // locked at maximum level. Then there is nothing to skip, and the press returns before it uses
  // up the guard.
  if (owned->upgradeStageStartTime == 0 || !AllowPress()) return;
  SkipTroopUpgradeDialog::Show(*GetTemplate(Data(), owned.get()));
}

// Of the troop that is in the workshop, whichever that is, if only that is in the way.
void ResearchLabSelectDialog::WeaponUpgradeLockedClicked() {
  const config::TroopTemplate* troop = GetTemplate(Data(), Owned().get());
  const config::TroopTemplate* next = GetNextLevel(Data(), troop);
  // In these cases finishing the current upgrade wouldn't open the button, so no skip is offered.
  if (!next || !next->troopStage || IsWorkshopUnderConstruction() || IsWorkshopTooLowFor(*troop)) {
    return;
  }
  const config::TroopTemplate* upgrading =
      Data().GetTroopById(std::string(User().Troops().GetUpgradingTroopId()));
  // The guard is asked last, so that a press which finds no upgrade to skip doesn't block the next
  // one.
  if (upgrading && AllowPress()) SkipTroopUpgradeDialog::Show(*upgrading);
}

REGISTER_COMPONENT(ResearchLabSelectDialog);

}  // namespace vorn

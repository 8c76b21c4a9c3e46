// The research lab for one troop, ui/army/workshop/lab: the ways to a better weapon and to better
// abilities. What isn't open says why, and offers what can be done about it.
#pragma once

#include "model/army/troops/troop_roster.h"
#include "ui/dialogs/base_dialog.h"

namespace vorn {

class ButtonSymbol;
class Label;
class PowerCoreResearchLabPanel;
class ProgressBar;
class RequirementSymbol;
class RoosterSymbol;
class TroopDetailPanel;
class UpgradePreview;

class ResearchLabSelectDialog : public BaseDialog {
 public:
  // Null if the user lacks the troop.
  static ResearchLabSelectDialog* Show(const config::TroopUpgradePath& line);

  bool IsBlocking() const override { return false; }
  void CloseClicked() override;
  void BackClicked() override { CloseClicked(); }
  void CloseFromEscKey() override { CloseClicked(); }

  void Declare(Settings& settings) override;

 private:
  void OnCreated() override;
  void OnEnabled() override;

  OwnedTroop Owned() const;
  void SetAllButtons();
  void SetUpAbilityButton();
  void SetUpWeaponButton();
  bool AllowPress();

  void AbilityUpgradeClicked();
  void WeaponUpgradeClicked();
  void AbilityUpgradeLockedClicked();
  void WeaponUpgradeLockedClicked();

  Handle<TroopDetailPanel> troop_;
  Handle<UpgradePreview> ability_, weapon_;
  Handle<RequirementSymbol> abilityLock_, weaponLock_;
  Handle<ButtonSymbol> weaponButton_;
  Handle<SceneObject> weaponTime_;  // unless it is forged at once
  Handle<Label> weaponLostXp_;
  Handle<SceneObject> experience_;  // while a weapon waits for more of it
  Handle<ProgressBar> xpBar_;
  Handle<Label> xpLabel_;
  Handle<RoosterSymbol> abilityRooster_;  // the player can pay for the next level
  Handle<PowerCoreResearchLabPanel> powerCores_;

  const config::TroopUpgradePath* line_ = nullptr;
  int64_t nextPressAt_ = 0;  // [Unix ms] of the server: a second tap is no second wish
};

}  // namespace vorn

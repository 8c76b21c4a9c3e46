// Where the player raises the level of a troop's techniques, ui/army/workshop/ability.
#pragma once

#include "ui/dialogs/base_dialog.h"

namespace vorn {

class ButtonSymbol;
class MultiCostButton;
class RequirementSymbol;
class TroopDetailPanel;
class UpgradePreview;

class AbilityUpgradeDialog : public BaseDialog {
 public:
  // Null if the user lacks the troop.
  static AbilityUpgradeDialog* Show(const config::TroopUpgradePath& line);

  void Declare(Settings& settings) override;

 private:
  void OnCreated() override;
  void Refresh();
  void UpgradeButtonClicked();

  Handle<TroopDetailPanel> troop_;
  Handle<UpgradePreview> preview_;
  Handle<ButtonSymbol> cycleButton_;  // there with several techniques
  Handle<MultiCostButton> upgradeButton_;
  Handle<RequirementSymbol> requirement_;
  const config::TroopUpgradePath* line_ = nullptr;
};

}  // namespace vorn

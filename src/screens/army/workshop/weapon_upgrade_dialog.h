// Where the player has a weapon forged that takes its time, ui/army/workshop/weapon.
#pragma once

#include "ui/dialogs/base_dialog.h"

namespace vorn {

class Label;
class MultiCostButton;
class TroopDetailPanel;
class UpgradePreview;

class WeaponUpgradeDialog : public BaseDialog {
 public:
  // Null unless the troop's next level is a stage.
  static WeaponUpgradeDialog* Show(const config::TroopUpgradePath& line);

  void Declare(Settings& settings) override;

 private:
  void HandleStartUpgrade();

  Handle<TroopDetailPanel> troop_;
  Handle<UpgradePreview> preview_;
  Handle<Label> descriptionLabel_;
  Handle<MultiCostButton> upgradeButton_;
  const config::TroopTemplate* current_ = nullptr;
};

}  // namespace vorn

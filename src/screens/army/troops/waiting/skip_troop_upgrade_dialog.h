// Offers to pay for the rest of a troop's upgrade in the workshop, and to finish one whose time is
// up.
#pragma once

#include "model/army/troops/troop_roster.h"
#include "ui/dialogs/base_dialog.h"

namespace vorn {

class Label;
class PortraitPanelSymbol;
class UpgradeButton;

class SkipTroopUpgradeDialog : public BaseDialog {
 public:
  // Null if there is one already.
  static SkipTroopUpgradeDialog* Show(const config::TroopTemplate& troop);

  void Declare(Settings& settings) override;

 private:
  void SetUp(const config::TroopTemplate& troop);
  void OnFrame() override;
  OwnedTroop FindOwned() const;
  void UpgradeButtonClicked();

  Handle<PortraitPanelSymbol> face_;
  Handle<Label> upgradeInProgressLabel_;
  Handle<SceneObject> complete_;  // in its place once the time is up
  Handle<UpgradeButton> finishUpgradeButton_;

  const config::TroopTemplate* troop_ = nullptr;
};

}  // namespace vorn

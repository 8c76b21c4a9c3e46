// A troop's profile, ui/army/troops/page/info: what it is good for, what it can do, and how far it
// is.
#pragma once

#include <vector>

#include "model/army/troops/troop_roster.h"
#include "ui/dialogs/base_dialog.h"

namespace vorn {

class BioInfoBox;
class ButtonSymbol;
class Label;
class PowerCoreInfoPanel;
class ProgressBar;
class TroopDetailPanel;
class TroopPager;
class TroopSources;
class UpgradePreview;

class TroopInfoDialog : public BaseDialog {
 public:
  // The player can page through all those troops, which may be none.
  static TroopInfoDialog* Show(const config::TroopTemplate& troop, const TroopList& allTroops = {});

  void Declare(Settings& settings) override;

 private:
  void OnCreated() override;
  void OnEnabled() override;
  void UpdateAllStats();
  void SetUpProgressBar(const config::TroopTemplate& troop, const OwnedTroop& owned);
  void GoToAbilityUpgradeScreen();

  Handle<TroopPager> pager_;
  Handle<TroopDetailPanel> details_;
  Handle<BioInfoBox> troopClass_;
  Handle<Label> bio_;
  Handle<UpgradePreview> ability_;
  Handle<ButtonSymbol> cycleButton_;  // there with several techniques
  Handle<ButtonSymbol> upgradeAbility_;
  Handle<PowerCoreInfoPanel> powercoreRoot_;
  Handle<Label> currentLevel_, nextLevel_, progressLabel_;
  Handle<ProgressBar> bar_;
  Handle<TroopSources> sources_;
  std::vector<Handle<SceneObject>> whenOwned_, whenMissing_;
};

}  // namespace vorn

// All about one troop: its level, its figures, what it can do and how it gets on, or the crystal
// that may hold it. See ui/army/troops/page/details.
#pragma once

#include <vector>

#include "engine/scene/component.h"
#include "records/forward.h"

namespace vorn {

class Label;
class MultiCostButton;
class PortraitPanelSymbol;
class StatBarSymbol;
class TroopTechniquePanel;
class TroopUpgradeControl;
class WeaponInfo;

class TroopDetailPanel : public Component {
 public:
  // Of the user's own troop it follows what becomes of it.
  void SetTemplate(const config::TroopTemplate& troop);
  void ShowUpgradeButtons(bool show);

  void Declare(Settings& settings) override;

 private:
  void OnCreated() override;
  void ShowStats(const config::TroopTemplate& troop);
  void ShowCrystal(const config::TroopTemplate& troop);
  void HandleTryBuyChest();

  Handle<Label> levelLabel_, powerLabel_, backstoryLabel_;
  Handle<PortraitPanelSymbol> portrait_;
  bool greyIfLocked_ = false;  // as the lists of troops have it
  Handle<TroopTechniquePanel> techniquePanel_;
  Handle<WeaponInfo> weapon_;
  std::vector<Handle<StatBarSymbol>> stats_;  // as many as there is room for
  Handle<SceneObject> statsUnlockedContainer_, statsLockedContainer_;
  Handle<PortraitPanelSymbol> chestPromptPortrait_;  // the crystal that may hold it
  Handle<MultiCostButton> buyChestButton_;           // while the shop sells that
  Handle<TroopUpgradeControl> upgradeControl_;

  const config::TroopUpgradePath* line_ = nullptr;
  const config::ShopChestItem* offeredChest_ = nullptr;
};

}  // namespace vorn

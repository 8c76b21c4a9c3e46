// Where a troop stands on its way to the next level, and the one button that moves it on:
// ui/army/troops/page/upgrade_control. Its TroopStatusEnablers tell what keeps the troop busy.
#pragma once

#include "screens/army/troops/base_troop_component.h"

namespace vorn {

class ButtonSymbol;
class Label;
class MultiCostButton;
class ProgressBar;

class TroopUpgradeControl : public BaseTroopComponent {
 public:
  void Setup(const config::TroopUpgradePath* upgradePath) override;
  void ShowButtons(bool show);

  void Declare(Settings& settings) override;

 private:
  void ShowExperience(const config::TroopTemplate& current, const config::TroopTemplate* target);

  Handle<Label> levelStatusLabel_;
  Handle<Label> readyToLevelLabel_;  // in place of a bar that is full
  Handle<ProgressBar> xpProgressBar_;
  Handle<Label> currentCumulativeXPLabel_, nextLevelXPLabel_;  // all that it has ever earned
  Handle<SceneObject> nextLevelXPContainer_;
  Handle<SceneObject> buttonContainer_;
  Handle<ButtonSymbol> workshopButton_;    // the next level takes the workshop
  Handle<MultiCostButton> levelUpButton_;  // it has been earned, and has a price
  Handle<SceneObject> getSparkButton_;     // the user lacks the troop
  bool showsButtons_ = true;
};

}  // namespace vorn

// One troop of the squad in the deploy bar. It puts the troop into the battle, once, and then
// sinks away. While its small button is held it tells of the troop's techniques and power core.
#pragma once

#include <cstdint>

#include "screens/battle/hud/deploy/battle_deploy_button.h"

namespace vorn {

class Label;
class PortraitPanelSymbol;
class PowerCoreIndicator;
struct ShuttleTroop;
class TroopTooltips;

class DeployTroopButton : public BattleDeployButton {
 public:
  void SetTroop(const ShuttleTroop& troop, int32_t index);  // once; its place in the bar, from 0
  TryDeployResult TryDeploy(Vector2 tile) override;
  DeployRadiusView* MakeReach() const override;

  void Declare(Settings& settings) override;

 private:
  void Spend();

  Handle<PortraitPanelSymbol> portrait_;
  Handle<Label> powerLabel_;
  Handle<PowerCoreIndicator> powerCoreIndicator_;
  Handle<ButtonSymbol> tooltipButton_;
  Handle<TroopTooltips> tooltips_;

  int32_t techniqueLevel_ = 0;
};

}  // namespace vorn

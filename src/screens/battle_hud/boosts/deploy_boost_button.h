// The button of the one boost that the attacker may cast in a battle.
#pragma once

#include "screens/battle_hud/deploy/toggle_deploy_button.h"

namespace vorn {

class DeployBoostButton : public ToggleDeployButton {
 public:
  void SetBoost(const config::BattleBoost& boost);

  bool CanDeploy() const override;
  TryDeployResult TryDeploy(Vector2 tile) override;  // refused where it would reach nobody

 private:
  const config::BattleBoost* boost_ = nullptr;
};

}  // namespace vorn

// The button of the one boost that the attacker may cast in a battle.
#pragma once

#include <vector>

#include "screens/battle/hud/deploy/toggle_deploy_button.h"

namespace vorn {

class Label;
class TileEntity;
class TileWorld;

// Whom the attacker's boost would reach from there [tiles].
std::vector<TileEntity*> FindBoostTargetsAt(TileWorld& world, const config::BattleBoost& boost,
                                            Vector2 point);

class DeployBoostButton : public ToggleDeployButton {
 public:
  void SetBoost(const config::BattleBoost& boost);

  bool CanDeploy() const override;
  TryDeployResult TryDeploy(Vector2 tile) override;  // refused where it would reach nobody
  DeployRadiusView* MakeReach() const override;

  void Declare(Settings& settings) override;

 private:
  Handle<Label> whereLabel_;  // where it may be tapped
  const config::BattleBoost* boost_ = nullptr;
};

}  // namespace vorn

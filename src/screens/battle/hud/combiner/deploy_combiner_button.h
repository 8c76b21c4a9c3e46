// The button that brings the combiner onto the field, once in a battle.
#pragma once

#include "screens/battle/hud/deploy/toggle_deploy_button.h"

namespace vorn {

class DeployCombinerButton : public ToggleDeployButton {
 public:
  void SetCombiner(const config::CombinerLevelTemplate& combiner);

  bool CanDeploy() const override;
  TryDeployResult TryDeploy(Vector2 tile) override;
  DeployRadiusView* MakeReach() const override;

 private:
  void Spend();

  const config::CombinerLevelTemplate* combiner_ = nullptr;
};

}  // namespace vorn

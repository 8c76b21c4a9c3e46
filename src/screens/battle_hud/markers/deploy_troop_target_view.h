// A ring on the ground that shows a new player where to deploy. It stays until it is destroyed.
#pragma once

#include "engine/scene/component.h"

namespace vorn {

class DeployTroopTargetView : public Component {
 public:
  // Around that point [tiles]. Null without a world view or BattleConfig.deployTargetRadius.
  static DeployTroopTargetView* Create(float x, float y);

  void Declare(Settings& settings) override;

 private:
  Handle<SceneObject> ring_;  // one tile across
};

}  // namespace vorn

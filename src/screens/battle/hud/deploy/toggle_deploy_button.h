// What the buttons of the boost and of the combiner share: a picture and a name, a tooltip while
// they are selected, and a second click that deselects them.
#pragma once

#include <string>

#include "screens/battle/hud/deploy/battle_deploy_button.h"

namespace vorn {

class Label;
struct Portrait;
class UIScalingSprite;
class WorldAttackerState;

class ToggleDeployButton : public BattleDeployButton {
 public:
  void SetSelection(bool selected) override;  // true for a selected one deselects it

  void Declare(Settings& settings) override;

 protected:
  void Show(const Portrait& portrait, const std::string& name, std::string description);
  static WorldAttackerState* AttackerState();  // null outside a battle

 private:
  void ShowTooltip();

  Handle<UIScalingSprite> picture_;
  Handle<Label> nameLabel_, title_, description_;
  Handle<SceneObject> tooltipHolder_;
};

}  // namespace vorn

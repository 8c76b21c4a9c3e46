// What takes the deploy bar's place while the combiner fights: who it is, its health with a trail
// of the latest damage, and its techniques.
#pragma once

#include <vector>

#include "screens/battle/hud/techniques/deploy_technique_button.h"

namespace vorn {

class BarSymbol;
class TroopStarComponent;

class BattleCombinerHud : public Component {
 public:
  void Setup(TileEntity& combiner);  // also before it is first shown
  const std::vector<Handle<DeployTechniqueButton>>& DeployAbilityButtons() const {
    return buttons_;
  }

  void SetSelection(const BattleDeployButton* button);  // deselects all others; null for none

  void Declare(Settings& settings) override;

 private:
  void OnFrame() override;

  void Follow(TileEntity& combiner);
  void SetupButtons();
  void ShowTooltip(const config::TechniqueTemplate* technique);

  std::vector<Handle<DeployTechniqueButton>> buttons_;
  Handle<Label> combinerName_, techniqueName_, techniqueDescription_, techniqueCooldown_;
  Handle<SceneObject> tooltip_;
  Handle<BarSymbol> healthBar_;  // its second value is the trail
  Handle<TroopStarComponent> stars_;
  Handle<UIScalingSprite> portrait_;

  TileEntity* combiner_ = nullptr;
  const config::CombinerLevelTemplate* level_ = nullptr;
  std::vector<Subscription> onCombiner_;
  double damagePauseTime_ = 0;  // [s] of game time, until which the trail stands still
  const config::TechniqueTemplate* explained_ = nullptr;
};

}  // namespace vorn

// The HUD of a battle that the player fights: whom he attacks, the music, and the banner of his
// victory. What he deploys with is BattleDeployer's, in the same template.
#pragma once

#include <vector>

#include "screens/battle/hud/base_battle_hud.h"

namespace vorn {

class BuildingInfoTip;
class EmblemSymbol;
class Session;

// Opens it whenever a world asks for it.
void ConnectBattleHud(Session& session);

class BattleHud : public BaseBattleHud {
 public:
  static BattleHud* Show();  // for the current world view; null without a template

  void Declare(Settings& settings) override;

 private:
  void SetUpHud() override;
  void OnFrame() override;
  void OnDestroyed() override;
  void HandleBattleStageChanged(BattleDirectorStage stage) override;
  std::string GetExitText() const override;
  std::string GetExitButtonText() const override;

  void ShowOpponent();
  void ShowHonour();
  void SetUpQuestion();  // whether to retreat
  void BeginReport();
  void FollowStage(BattleDirectorStage stage);
  void ShowVictory();

  Handle<Label> villageName_, allianceName_;
  Handle<EmblemSymbol> playerEmblem_;
  Handle<ResourceAmountSymbol> honourBar_;
  Handle<BuildingInfoTip> buildingInfoTip_;
  Handle<SceneObject> winIndicator_;
  std::vector<Handle<SceneObject>> elementsToHideOnVictory_;

  const TileEntity* castle_ = nullptr;
};

}  // namespace vorn

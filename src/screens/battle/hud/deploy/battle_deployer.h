// The deploy bar's controller. It keeps what the next tap on the battlefield will deploy, has the
// selected button deploy there, and marks a tap that did nothing. Beside it on its object are
// BoostChoice, CombinerMode and TechniqueChoice.
#pragma once

#include <vector>

#include "engine/scene/scene_object.h"
#include "engine/templates/object_template.h"
#include "screens/battle/hud/deploy/battle_deploy_button.h"
#include "screens/battle/hud/deploy/ground_tap.h"
#include "sim/battle/battle_director.h"
#include "view/world/world_dependent.h"

namespace vorn {

class ActionHighlightOverlay;
class BattleManaBar;
class BooleanSwitcher;
class BoostChoice;
class CombinerMode;
class DeployRadiusView;
class DeployTroopButton;
class TechniqueChoice;

class BattleDeployer : public WorldDependent {
 public:
  void OnDeployButtonClick(BattleDeployButton& button);

  void Declare(Settings& settings) override;

 private:
  void OnFirstFrame() override;
  void OnFrame() override;
  void OnDisabled() override { tap_.Forget(), HideReach(), PointAtCombiner(false); }
  void OnDestroyed() override;

  void HandleStageChanged(BattleDirectorStage stage);
  void CastleDestroyed();
  void UpdateTips();
  auto ClickHandler() {
    return [this](BattleDeployButton& clicked) { OnDeployButtonClick(clicked); };
  }

  // ---- The troops ----
  void BuildTroopButtons();
  bool CanSelectButton(const BattleDeployButton& button) const;
  // The first that can be selected, from that one on and round again.
  void SelectNextTroopButton(const BattleDeployButton* justDeployed);

  // ---- What the next tap deploys ----
  std::vector<BattleDeployButton*> LandingButtons() const;  // of troops, boost and combiner
  bool HoldsSpecial() const;                                // the boost or the combiner
  // Nobody else lands, from the order on, which takes effect only in the next tick. A restored
  // battle may begin with the combiner still on its way.
  bool IsLeftToCombiner() const;
  // All troops have fallen, and he could still come.
  bool AwaitsCombiner() const;
  void PointAtCombiner(bool wanted);
  void ShowReach();
  void HideReach();

  // ---- Taps ----
  void HandleTap();
  TryDeployResult DeploySelected();
  bool AsksAboutBuilding() const;
  Vector3 TappedGround() const;  // [tiles] under the pointer
  TryDeployResult DeployFromButton(BattleDeployButton& button, Vector3 ground);
  void ShowRefusal(TryDeployResult result, Vector3 ground);

  Handle<BattleManaBar> manaBar_;
  Handle<SceneObject> troops_;                // the row of the troops' buttons
  Handle<const ObjectTemplate> troopButton_;  // with a DeployTroopButton on or below its root
  Handle<SceneObject> deployTip_, combinerIsLeftTip_;
  Handle<BooleanSwitcher> battleInProgressSwitcher_;

  BattleDirector* director_ = nullptr;
  Handle<BoostChoice> boost_;
  Handle<CombinerMode> combiner_;
  Handle<TechniqueChoice> techniques_;
  std::vector<Handle<DeployTroopButton>> deployTroopButtons_;  // from left to right

  Handle<ActionHighlightOverlay> combinerArrow_;
  GroundTap tap_;
  Handle<SceneObject> negativeClickFeedback_;
  Handle<DeployRadiusView> reach_;
  const BattleDeployButton* reachOf_ = nullptr;  // the button that it is shown for
};

}  // namespace vorn

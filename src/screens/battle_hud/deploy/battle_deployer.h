// The deploy bar's controller. It keeps what the next tap on the battlefield will deploy, tells
// such a tap from a drag, has the selected button deploy there, and marks a tap that did nothing.
#pragma once

#include <optional>
#include <vector>

#include "engine/scene/scene_object.h"
#include "engine/templates/object_template.h"
#include "foundation/math/vector2.h"
#include "screens/battle_hud/deploy/battle_deploy_button.h"
#include "sim/battle/battle_director.h"
#include "view/world/world_dependent.h"

namespace vorn {

class BattleManaBar;
class BooleanSwitcher;
class BoostChoice;
class CombinerMode;
class DeployManaOverlay;
class DeployRadiusView;
class DeployTechniqueButton;
class DeployTroopButton;
class Label;
class TechniqueInfoTip;
class TechniqueTapController;
class TroopTechniqueButtonController;

class BattleDeployer : public WorldDependent {
 public:
  void OnDeployButtonClick(BattleDeployButton& button);

  void Declare(Settings& settings) override;

 private:
  void OnFirstFrame() override;
  void OnFrame() override;
  void OnDisabled() override { press_.reset(), HideReach(); }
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
  void ShowReach();
  void HideReach();

  // ---- Techniques, in battle_deployer_techniques.cpp ----
  void BuildTechniqueButtons();
  void SelectTechniqueButton(const config::TroopTemplate* troop, const BattleDeployButton* clicked);
  void SetSelectedTroop(const TileEntity* troop);  // null ends all aiming
  void UpdateSelectedTroopTechnique(const DeployTechniqueButton* selected);
  DeployTechniqueButton* SelectedTechniqueButton() const;  // a troop's or the combiner's, or null
  void CheckAbilities();
  void DropUnusableTechnique();
  bool TryToSelectTroopAtMousePoint();
  Vector3 AimedGround() const;  // [tiles] below the target under the pointer, if there is one
  std::optional<TryDeployResult> TryDeployTechnique();  // nothing if the tap isn't meant for one
  void UseWaitingTechnique();
  void ShowAimedMana();

  // ---- Taps, in battle_deployer_taps.cpp ----
  bool ReadTap();  // true in the frame in which one ends
  void HandleTap();
  TryDeployResult DeploySelected();
  Vector3 TappedGround() const;  // [tiles] under the pointer
  TryDeployResult DeployFromButton(BattleDeployButton& button, Vector3 ground);
  void ShowRefusal(TryDeployResult result, Vector3 ground);

  Handle<BattleManaBar> manaBar_;
  Handle<SceneObject> troops_;                // the row of the troops' buttons
  Handle<const ObjectTemplate> troopButton_;  // with a DeployTroopButton on or below its root
  Handle<SceneObject> deployTip_;
  Handle<BooleanSwitcher> battleInProgressSwitcher_;

  Handle<TroopTechniqueButtonController> techniqueButtons_;
  Handle<TechniqueTapController> techniqueTapController_;
  Handle<TechniqueInfoTip> techniqueInfoTip_;
  Handle<SceneObject> targetModeOverlay_;  // while a troop or the combiner aims
  Handle<Label> targetTip_;                // whether anything is in its reach

  BattleDirector* director_ = nullptr;
  Handle<BoostChoice> boost_;  // both on its own object
  Handle<CombinerMode> combiner_;
  bool abilitiesReady_ = false;                                // any, in the last frame
  std::vector<Handle<DeployTroopButton>> deployTroopButtons_;  // from left to right
  float timeSinceAbilitiesVoice_ = 0;                          // [s] since the last deployment

  // Aimed while its troop was busy for a moment; it follows as soon as that is over.
  struct WaitingTechnique {
    Handle<DeployTechniqueButton> button;
    Vector2 tile;
    float secondsLeft;
  };
  std::optional<WaitingTechnique> waitingTechnique_;

  struct Press {
    Vector2 pixel;
    // [s] until the last frame in which it was still down. A battle that runs faster leaves no less
    // time for a tap.
    float held = 0;
  };
  std::optional<Press> press_;  // one that began on the battlefield
  Handle<SceneObject> negativeClickFeedback_;
  Handle<DeployRadiusView> reach_;
  const BattleDeployButton* reachOf_ = nullptr;  // the button that it is shown for
  Handle<DeployManaOverlay> aimedMana_;
  const BattleDeployButton* aimedManaOf_ = nullptr;
};

}  // namespace vorn

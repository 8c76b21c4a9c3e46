// What lies over a replay: who attacked whom, and the units that were deployed. A tap on one of
// those makes the camera follow it, and a second one lets it go.
#pragma once

#include <string>
#include <vector>

#include "screens/battle/hud/base_battle_hud.h"

namespace vorn {

class AttackDetails;
class ButtonSymbol;
class FactionSpecificComponent;
class ReplayWorldSetup;
class TileEntity;
class TroopDeployed;
class TroopsDeployed;

class ReplayHud : public BaseBattleHud {
 public:
  static ReplayHud* Show();  // the primary world must be a replay; null without a template

  void Declare(Settings& settings) override;

 private:
  void SetUpHud() override;
  void OnFrame() override;

  std::string GetExitText() const override;
  std::string GetExitButtonText() const override;
  void RetreatBattle() override;
  void ShowPostBattleScreen() override;

  const ReplayWorldSetup& Setup() const;
  void PopulateAttacker();
  void PopulateDefender();
  void SetUpControls();
  void ShareButtonClicked();
  void Skip();

  void HandleEntryClicked(const TroopDeployed& entry);
  void SetSelectedEntityForCamera(const TileEntity* unit);  // null ends the following

  Handle<Label> attackerLabel_, attackerAllianceLabel_, defenderLabel_, defenderAllianceLabel_;
  Handle<FactionSpecificComponent> attackerFaction_, defenderFaction_;
  Handle<AttackDetails> attackDetails_;
  std::vector<Handle<SceneObject>> hideOnAttackReplay_;  // where the player is the defender
  std::vector<Handle<SceneObject>> showWhileRecording_, hideWhileRecording_;  // it as a video
  Handle<ButtonSymbol> shareButton_;
  Handle<ButtonSymbol> skipButton_;  // out of what he hasn't asked for: an attack on him
  Handle<TroopsDeployed> troopsDeployed_;
  Handle<SceneObject> clickExplanation_;  // from the first landing on; it fades by itself

  const TileEntity* selectedEntityForCamera_ = nullptr;
};

}  // namespace vorn

// The squad screen, over the stage with a pad for each troop: the player fills his squads there,
// and confirms the one that goes. BattleShuttleTransition opens it.
#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <string>

#include "ui/dialogs/base_dialog.h"

namespace vorn {

class BattleSetupTroopSelectorPresentation;
class Countdown;
class Label;
class MultiCostButton;
class NumberTickerLabel;
class ShuttleTroopSlot;
class ShuttleWidget;
class SquadUnlockConfirmation;
class SquadUnlockPanel;
class UIScalingSprite;

class BattleSetupTroopSelector : public BaseDialog {
 public:
  void Setup(const std::shared_ptr<BattleSetupTroopSelectorPresentation>& presentation);
  void SetUpShuttleTroops();  // once there is a stage, or won't be any

  bool HasBlurredBackground() const override { return false; }
  std::string GetTrackingAppFunnelPage() const override { return "canvas_browse_troop"; }
  void BackClicked() override;
  void CloseFromEscKey() override { BackClicked(); }  // which keeps the squad

  void Declare(Settings& settings) override;

 private:
  void OnFrame() override;
  void OnDestroyed() override;

  void ReportTroopsAvailable();
  void TakeBack(const config::TroopTemplate& troop);
  void FollowTroops();
  void StageTapped();
  std::optional<std::string> FindObstacle() const;  // to going to battle
  void ConfirmSelectionIfLegal();
  void ConfirmSelection();
  void PayToSkipClicked();
  void ClearSquad();
  void NextSquadClicked();
  void PreviousSquadClicked();
  void OnClickSelectCombiner();

  void Refresh();
  void ShowSquadDetails();
  void ShowCombiner();
  void ShowReturnTimes();

  Handle<ShuttleWidget> shuttleWidget_;
  Handle<SceneObject> squadSelect_, footer_, hint_;
  Handle<Label> squadNumberLabel_;
  Handle<NumberTickerLabel> currentSquadPowerValue_;
  Handle<SceneObject> desiredSquadPower_;
  Handle<Label> desiredSquadPowerValue_;
  Handle<MultiCostButton> confirmButton_;
  std::string confirmKey_, battleKey_;  // without a price and with one
  Handle<SceneObject> payToSkipPanel_, factionUnavailable_;
  Handle<SceneObject> raidTime_, baseLocked_;  // while the lock of a raid base lasts, and after it
  Handle<Countdown> raidBattleCountdown_;
  Handle<MultiCostButton> payToSkip_;
  Handle<SquadUnlockPanel> squadUnlockPanel_;
  Handle<SquadUnlockConfirmation> squadUnlockConfirmation_;
  Handle<SceneObject> combinerPanel_, combinerUnavailable_;
  Handle<SceneObject> combinerInactive_;  // one could be activated
  Handle<Countdown> combinerActive_;
  Handle<UIScalingSprite> combinerPortrait_;
  Handle<SceneObject> tournamentNote_;

  std::shared_ptr<BattleSetupTroopSelectorPresentation> presentation_;
  std::optional<int32_t> numTroopsAvailable_;
  std::optional<int32_t> lastCost_ = -1;  // none yet
};

}  // namespace vorn

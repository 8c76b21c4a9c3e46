// The main screen of a points event, ui/together/events/dialog: the way to its battles and prizes,
// and in tabs how the alliances and their members do. While it is open it follows the event to its
// end.
#pragma once

#include "records/config/live.h"
#include "ui/dialogs/base_dialog.h"

namespace vorn {

class ButtonSymbol;
class Countdown;
class PointsEventPanel;
class QVTabbedUI;

// From anywhere: what suits the event's state and the user's part in it. Nothing for null.
void ShowEventDialog(const liveconfig::PointsEvent* event);
// The same of the event that is on when the player is at home again.
void QueueEventDialog();

class PointsEventsDialog : public BaseDialog {
 public:
  static PointsEventsDialog* Show(const liveconfig::PointsEvent& event);

  bool IsBlocking() const override { return false; }
  void Declare(Settings& settings) override;

 private:
  void OnFrame() override;
  void SetPointsEvent();
  void SetUpTabs(bool isRunning);
  void InviteOnce();

  void BattleClicked();
  void RaidClicked();
  void ShowWhetherBasesStand();
  void ShowRaidTokens();
  void GetTokenClicked();
  void GoToInfoScreen();

  Handle<QVTabbedUI> tabs_;
  Handle<SceneObject> rankRewardsTab_, alliancesTab_, membersTab_;
  Handle<SceneObject> battleTab_, finishedTab_;
  Handle<SceneObject> battleContent_, finishedContent_;
  Handle<SceneObject> timeLeft_;
  Handle<Countdown> countdown_;
  Handle<SceneObject> eventBattleHolder_, raidBattleHolder_;  // the way to the points
  Handle<ButtonSymbol> raidButton_, raidGetTokenButton_;
  Handle<ObjectTemplate> battleZonesPrefab_, raidBasesPrefab_;

  liveconfig::PointsEvent event_;
  bool isFinished_ = false;
};

}  // namespace vorn

// Presents an event, ui/together/events/upcoming: before it begins, when it is time to take part,
// and when it is over.
#pragma once

#include "foundation/collections/event.h"
#include "records/config/live.h"
#include "ui/dialogs/base_dialog.h"

namespace vorn {

class ButtonSymbol;
class Countdown;
class Label;
class PointsEventPanel;

class PointsEventUpcomingDialog : public BaseDialog {
 public:
  // `shouldOpenNew`: whoever takes part is led to the event's own dialog. Null if events are off.
  static PointsEventUpcomingDialog* Show(const liveconfig::PointsEvent& event, bool shouldOpenNew);

  // On this device. Nobody is invited twice to what he takes part in.
  static bool HasAccepted(const liveconfig::PointsEvent& event);
  static bool HasSeen(const liveconfig::PointsEvent& event);   // the last one that he has looked at
  static bool WasShown(const liveconfig::PointsEvent& event);  // since the program began

  void Declare(Settings& settings) override;

 private:
  void OnCreated() override;
  void SetUp();
  void ShowResult();
  void SetUpCountdown(bool isRunningForUser);
  void SetUpButton(bool isRunningForUser);
  void TakePart();

  Handle<PointsEventPanel> aboutPanel_;
  Handle<SceneObject> countdownContainer_, resultsNote_;
  Handle<Label> over_, result_, missing_;
  Handle<Countdown> countdown_;
  Handle<ButtonSymbol> button_;

  liveconfig::PointsEvent event_;
  bool shouldOpenNew_ = true;
  Subscription onRank_;
};

}  // namespace vorn

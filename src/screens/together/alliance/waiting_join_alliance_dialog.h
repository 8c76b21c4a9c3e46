// An alliance is still to answer the player, ui/together/alliance/waiting. While alliances are
// locked it says what opens them.
#pragma once

#include "ui/dialogs/base_dialog.h"

namespace vorn {

class Label;

class WaitingJoinAllianceDialog : public BaseDialog {
 public:
  static WaitingJoinAllianceDialog* Show();

  void Declare(Settings& settings) override;

 private:
  void OnFirstFrame() override;
  void OnFrame() override;
  void CancelWaitingClicked();
  void FindOtherAlliances();

  Handle<Label> headline_, descr_;
  Handle<SceneObject> findOtherAlliance_, notValid_;  // the buttons of the one case and the other
};

}  // namespace vorn

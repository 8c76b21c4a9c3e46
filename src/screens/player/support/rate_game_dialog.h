// After a victory, invites the player to rate the game. Who declines is asked again after some more
// attacks; who agrees, never.
#pragma once

#include "ui/dialogs/base_dialog.h"

namespace vorn {

class RateGameDialog : public BaseDialog {
 public:
  // For the screens after a battle. If it is due, it opens when the player is back home.
  static void ConsiderShowing(bool userWon);
  static void QueuePrompt();  // due or not

  void Close() override;
  void Declare(Settings& settings) override;

 private:
  static void DoShowRateGamePrompt();
  void RateClicked();

  bool rated_ = false;
};

}  // namespace vorn

// Congratulates the player on a new level, with its first prizes and the castle that it allows. He
// has them already: the dialog only shows.
#pragma once

#include <vector>

#include "records/forward.h"
#include "ui/dialogs/base_dialog.h"

namespace vorn {

class Label;
class PortraitPanelSymbol;
class RewardInfo;

class PlayerLevelIncreasedDialog : public BaseDialog {
 public:
  // Once the experience has reached the HUD, and the player has an eye for it.
  static void Queue(const config::PlayerLevel& level);
  static PlayerLevelIncreasedDialog* ShowLevelIncrease(const config::PlayerLevel& level);

  void Declare(Settings& settings) override;

 private:
  void OnEnabled() override;
  void Setup(const config::PlayerLevel& level);

  Handle<Label> subTitleLabel_, numberLabel_;
  std::vector<Handle<RewardInfo>> prizePanels_;  // further prizes aren't shown
  Handle<PortraitPanelSymbol> unlockPanel_;      // the level of the castle that it allows
  Handle<Label> unlockedLevel_;
};

}  // namespace vorn

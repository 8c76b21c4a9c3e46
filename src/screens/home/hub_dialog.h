// The menu of the home base: the way to what has no button on the HUD.
#pragma once

#include "ui/dialogs/base_dialog.h"

namespace vorn {

class RoosterSymbol;

class HubDialog : public BaseDialog {
 public:
  static HubDialog* Show();

  bool IsBlocking() const override { return false; }
  void Declare(Settings& settings) override;

 private:
  void OnCreated() override;
  void OnEnabled() override;

  void OpenSettings();
  void OpenInventory();
  void OpenBattleHistory();
  void OpenQuests();
  void OpenSpaceship();
  void OpenCollections();
  void OpenPersonalTournament();
  void OpenElite();
  void OpenRankings();
  void OpenAvatars();
  void ContactUsClicked();
  void EditModeClicked();

  Handle<SceneObject> eliteModeButton_, personalTournamentButton_, avatarButton_;
  Handle<RoosterSymbol> inventoryRooster_, logRooster_, questRooster_;
};

}  // namespace vorn

// The home of the user's alliance, ui/together/alliance/hub: its news, and the way to its other
// screens.
#pragma once

#include <functional>

#include "screens/together/alliance/own_alliance_dialog.h"
#include "ui/curtain/transition.h"

namespace vorn {

class Alliance;
class EmblemSymbol;
class Label;
class RoosterSymbol;

class AllianceHubDialog : public OwnAllianceDialog {
 public:
  static AllianceHubDialog* Show();  // the user must be in one

  void Declare(Settings& settings) override;

 private:
  void OnCreated() override;
  void OnEnabled() override;

  void SetUp();
  void UpdateChat();

  void OpenSettings();
  void OpenChat();
  void OpenProfile();
  void OpenLeaderboards();
  void OpenRoles();
  void OpenWar();
  void WithMembersOfNow(std::function<void(Alliance&)> open);

  Handle<SceneObject> settingsButton_;  // for those who may change them; the message is one, too
  Handle<EmblemSymbol> allianceSymbol_;
  Handle<Label> motdLabel_;
  Handle<EmblemSymbol> latestChatSymbol_;
  Handle<Label> latestChatLabel_;
  Handle<RoosterSymbol> unreadRooster_;
  Handle<SceneObject> warInProgress_;  // while its league is on
  Handle<RoosterSymbol> warRooster_;   // the one that led him here from the home base

  Subscription membersLoaded_;
  Transition::Lock curtain_;
};

}  // namespace vorn
